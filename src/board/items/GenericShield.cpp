/*
 * Handles the health, the idle animation and the drawing order of a simple shield. Initialize
 * starts an idle cycle that renews itself through delayed calls for as long as there is a
 * skeleton. The link methods raise the shield while it is part of a link and lower it again after
 * a delay. Ids of pending calls are kept so that ResetItem can cancel them before the shield is
 * reused.
 */
#include "board/items/GenericShield.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/items/ShieldMeta.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/delayed/DelayedCall.h"

ENGINE_COMPONENT(GenericShield);

using Game::Common::Utils::DelayedCall;

void GenericShield::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                               int customHealth) {
  Shield::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  // Without a skeleton there is no idle cycle. With one, CurrentBoardCell must already be set,
  // because PlayIdleBubbleAnimation reads it at once.
  if (!ReplaceSpriteWithSkeleton()) return;
  SpineController->PlayAnimation(this, SpinePlayAnimationType::IdleSelfLoopOnHp1);
  PlayIdleBubbleAnimation(Engine::VisualRandom().Range(2.0f, 8.0f));
}

void GenericShield::ResetItem() {
  Shield::ResetItem();
  // The id is cleared as it is killed, so a later reset cannot act on an old id.
  MicroDelayedCall::Kill(std::exchange(_idleSelfLoopDelayedCallDataId, 0));
  MicroDelayedCall::Kill(std::exchange(_resetSortingOrderDelayedCallDataId, 0));
  if (_cloudMakingParticleId == -1) return;
  // The particle object is shared between shields, so the id picks out the burst that belongs to
  // this one.
  if (_cloudMakingParticle) _cloudMakingParticle->Stop(_cloudMakingParticleId, true);
  _cloudMakingParticleId = -1;
  _cloudMakingScaleTween.Kill();
}

void GenericShield::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  // Each path completes the hit: a shield with no health left refuses it, a drop from 2 to 1 plays
  // the damage animation and a drop from 1 to 0 destroys the shield.
  if (CurrentHealth <= 0) return itemDamageParams.OnComplete(false);
  if (--CurrentHealth > 0)
    TakeActionForDamageAnimation(itemDamageParams.OnComplete);
  else
    TakeActionForDestroyAnimation(itemDamageParams);
}

// A bubble wobbles now and then over a piece that can be played, and hovers over anything else.
void GenericShield::PlayIdleBubbleAnimation(float delay) {
  if (!SpineController) return;
  // Every round ends by calling the method again with a new random delay, and the cycle stops when
  // the skeleton is gone.
  const auto goOn = [this] { PlayIdleBubbleAnimation(Engine::VisualRandom().Range(4.0f, 8.0f)); };
  const auto wait = [this, delay](auto next) {
    _idleSelfLoopDelayedCallDataId = DelayedCall(delay, Action<>(this, next), LevelManager::LevelUniqueId, false);
  };
  if (CurrentBoardCell->IsCellNotLinkingBasicOrSpecialPiece()) {
    wait([this, goOn] {
      // The piece below may have changed during the wait, so the condition is tested again. If it
      // no longer holds, the next round chooses the other branch.
      if (SpineController && CurrentBoardCell && CurrentBoardCell->IsCellNotLinkingBasicOrSpecialPiece())
        SpineController->PlayAnimation(this, SpinePlayAnimationType::IdleConditional, 0, SpinePlayAnimationType::None,
                                       0, Action<>(this, goOn));
      else
        goOn();
    });
  } else {
    SpineController->PlayAnimation(this, SpinePlayAnimationType::IdleSelfLoopOnHp1);
    wait(goOn);
  }
}

void GenericShield::SetSortingOrderOfVisual(int sortingOrder) {
  if (SpineController)
    SpineController->SetSortingOrder(sortingOrder);
  else
    visualSpriteRenderer->order = sortingOrder;
}

void GenericShield::StartAddedToLinkAnim(float interval) {
  // A pending reset from an earlier link would otherwise lower the shield while it is linked
  // again.
  MicroDelayedCall::Kill(std::exchange(_resetSortingOrderDelayedCallDataId, 0));
  Item::StartAddedToLinkAnim(interval);
  SetSortingOrderOfVisual(ConstantsManager::SortingOrders().bubbleJustAddedToLink);
}

void GenericShield::StopAddedToLinkAnim(bool isLinkFinished, PieceState pieceState, float interval) {
  MicroDelayedCall::Kill(std::exchange(_resetSortingOrderDelayedCallDataId, 0));
  if (isLinkFinished) return;
  Item::StopAddedToLinkAnim(isLinkFinished, pieceState, interval);
  if (!IsInPool && pieceState != PieceState::Merging)
    SetSortingOrderOfVisual(ConstantsManager::SortingOrders().bubbleOnLink);
  // Merging keeps the order as it is and Linking keeps the one for links. Any other state falls
  // back to the normal order once the link animation has had its 0.2 seconds.
  if (pieceState == PieceState::Merging || pieceState == PieceState::Linking) return;
  const auto lower = [this] {
    if (!IsInPool) SetSortingOrderOfVisual(ConstantsManager::SortingOrders().bubble);
  };
  _resetSortingOrderDelayedCallDataId =
      DelayedCall(AddedToLinkAnimDuration, Action<>(this, lower), LevelManager::LevelUniqueId);
}

void GenericShield::PlayCloudMakingParticle() {
  const Transform& sprite = GetVisualSpriteTransform();
  GetVisualSpriteTransform().SetLocalScale(0);
  if (_cloudMakingParticleId == -1) {
    _cloudMakingParticle = ParticleManager::GetCloudMakingParticle();
    if (_cloudMakingParticle)
      _cloudMakingParticleId = _cloudMakingParticle->Play(nullptr, GetTransform().LocalPosition());
  }
  // The OnKill handler sets the full scale, so a tween that is stopped halfway does not leave the
  // sprite too small.
  _cloudMakingScaleTween =
      Engine::Tweens::Scale(sprite, 1, ConstantsManager::ParticleConstants().cloudMakingShowVisualDelay)
          .OnKill(this, [this] { GetVisualSpriteTransform().SetLocalScale(1); });
}
