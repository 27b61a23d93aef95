/*
 * Runs a piece from its set-up through its hits to its reset for reuse. UpdateItemMeta decides
 * whether it is special, and OnTakeDamage follows that: ordinary pieces lose health and animate,
 * while special ones fire through SpecialPieceManager. Around both paths the hit may be passed on
 * to the neighbours, with the board kept from settling meanwhile. The glow is borrowed from a pool
 * after a delay and goes back when the piece is hidden, reset or no longer entitled to it.
 */
#include "board/pieces/GenericPiece.h"

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardLooks.h"
#include "board/grid/LinkRules.h"
#include "board/hints/HintFx.h"
#include "board/items/PieceMeta.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "board/specials/SpecialPieceController.h"
#include "board/specials/SpecialPieceManager.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerProjectileCreationController.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/draw/SpriteRenderer.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/BoardSignals.h"

ENGINE_COMPONENT(GenericPiece);

void GenericPiece::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                              int customHealth) {
  Piece::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  // A reused piece must not keep the state in which the last link left this tween.
  LastPieceLinkTween.Rewind();
  if (ReplaceSpriteWithSkeleton()) {
    // The clip follows the health, since a piece can start with a custom one.
    const SpinePlayAnimationType idle = BoardUtils::GetCorrespondingSpineIdleType(CurrentHealth);
    SpineController->PlayAnimation(this, idle, 0, idle);
    SpineController->ForceAnimationToLastFrame();
  }
  if (_isHintVisualActive) {
    if (hintFx) {
      hintFx->ResetVisuals();
      hintFx->SetMaskInteraction(Engine::MaskMode::VisibleOutside);
    }
    SetHintColor(Color::White);
    hintVisualSpriteRenderer->maskMode = Engine::MaskMode::VisibleOutside;
  }
  SetHintVisualStatus(false, false);
}

void GenericPiece::ResetItem() {
  ReturnPropellerProjectileToPool();
  Piece::ResetItem();
  StopLinkSequences();
  // Both delayed calls act on this object, so they must be gone before it is reused for another
  // piece.
  MicroDelayedCall::Kill(std::exchange(_glowDelayedCallId, 0));
  MicroDelayedCall::Kill(std::exchange(_resetSortingOrderDelayedCallDataId, 0));
  ReturnGlow();
  _specialPieceHintMoveTween.Kill();
  _hintVisualFadeSequence.Kill();
  // Left set, these flags would make SetHintVisualStatus ignore the next fade in the same
  // direction, although its tween has been killed.
  _isHintVisualSpriteAppearing = _isHintVisualSpriteDisappearing = false;
}

void GenericPiece::UpdateItemMeta(Shared<::ItemMeta> itemMeta, int customHealth) {
  _isHintVisualActive = static_cast<bool>(hintVisualSpriteRenderer);
  Piece::UpdateItemMeta(std::move(itemMeta), customHealth);
  // Read after the base call, which takes over the new meta.
  IsBasic = PieceMeta()->IsBasicPiece();
  IsSpecial = PieceMeta()->IsSpecialPiece();
}

void GenericPiece::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (!PieceMeta()->isBreakable) {
    if (!SpineController) return itemDamageParams.OnComplete(false);
    if (SpineController->HasNonDamageAnimation()) {
      SpineController->PlayAnimation(this, SpinePlayAnimationType::NonDamage, 0, SpinePlayAnimationType::Idle);
      return itemDamageParams.OnComplete(false);
    }
  }
  // Refuses a second hit while the piece is already exploding, so it can't fire twice.
  if (CurrentHealth <= 0) return itemDamageParams.OnComplete(false);

  // Copied now, because the piece may be gone from this cell by the time the neighbours are told.
  const Vec2Int location = Location;
  const DamageType type = itemDamageParams.DamageType;
  const bool mayHitNeighbours = (type == DamageType::Link || type == DamageType::SpecialPieceColorBlaster) &&
                                LiesWithin(DamageType::Link, ItemMeta->acceptableDamageType);
  // The hit may complete at once and end the move. The board must not settle before the neighbours are hit.
  const bool holdsBoard = mayHitNeighbours && !IsSpecial;
  BoardSettling& settling = BoardManager::Instance()->Settling;
  if (holdsBoard) settling.BeginEffect();
  // A change of the piece that ended only now would give it its health back.
  if (IsSpecial) FinishPieceTypeChangeTween(PieceChangeAnimInterruptType::Explode);
  // Taken off before the piece fires, so a hit that comes back from its own explosion stops at the
  // health check above.
  --CurrentHealth;
  bool isCounted = false;  // among the cells that special pieces set off
  if (IsSpecial)
    isCounted = Fire(itemDamageParams);
  else
    DamageOrdinaryPiece(itemDamageParams);
  // A special piece set off by another special piece or by the level end doesn't pass the hit on.
  if (mayHitNeighbours && !isCounted)
    Signals::Get<PieceDamagedByLink>().Dispatch(location, itemDamageParams.DamageId, itemDamageParams.TurnId);
  if (holdsBoard) settling.EndEffect();
}

void GenericPiece::DamageOrdinaryPiece(const ItemDamageParams& itemDamageParams) {
  if (CurrentBoardCell) {
    // One hit clears one mark. The other mark is touched only when the combo fire mark is not set.
    if (CurrentBoardCell->IsInComboFireAction)
      CurrentBoardCell->SetIsBoardCellInComboFireAction(false);
    else
      CurrentBoardCell->SetIsComboCbExplodingBoardCell(false);
  }
  if (CurrentHealth == 0) {
    UpdatePieceState(::PieceState::Exploding);
    TakeActionForDestroyAnimation(itemDamageParams);
  } else {
    // A piece that survives, say from health 2 to 1, goes back to rest and can be hit again.
    UpdatePieceState(::PieceState::Stationary);
    TakeActionForDamageAnimation(itemDamageParams.OnComplete);
  }
}

// A special piece fires on its first hit. Returns whether another special piece or the end of the level fired it.
bool GenericPiece::Fire(const ItemDamageParams& itemDamageParams) {
  UpdatePieceState(::PieceState::Exploding);
  const PieceType type = GetPieceType();
  // -1 unless a combo sets off a bomb while the remote setting is on. The bomb then shares the
  // damage id of the hit that fired it.
  int damageId = -1;
  bool isCounted = false;
  if (CurrentBoardCell) {
    BoardCell& cell = *CurrentBoardCell;
    isCounted = cell.IsInComboFireAction || cell.IsComboCbExplodingBoardCell;
    if (isCounted) {
      if (RemoteConfigs::SingleHitBlasterBombCombo && type == PieceType::Bomb) damageId = itemDamageParams.DamageId;
      if (cell.IsInComboFireAction) {  // the combo that set this mark counts its fired pieces by it
        cell.SetIsBoardCellInComboFireAction(false);
      } else {
        cell.SetIsComboCbExplodingBoardCell(false);
      }
    }
    if (isCounted || IsLevelEndSpecialPiece) cell.SetIsFiredFromColorBlasterOrLevelEnd(true);
  }
  // Reading the flag also clears it, so the level end handles this piece once.
  if (std::exchange(IsLevelEndSpecialPiece, false)) {
    if (type == PieceType::Bomb || BoardUtils::IsAnyRocketPieceType(type))
      Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().Dispatch(Location.x, type,
                                                                                     GetTransform().Position());
    // The level end has no combo that counts its pieces, so the piece adds itself to the count.
    SpecialPieceController::IncreaseActivatedCellCount();
    isCounted = true;
  }
  ReturnPropellerProjectileToPool();
  const Action<> hide(this, [this] { HideVisual(); });  // the object may have been reused by then
  SpecialPieceManager::Activate(*this, false, false, itemDamageParams.TurnId, damageId);
  TakeActionForDestroyAnimation(itemDamageParams);
  hide();
  return isCounted;
}

void GenericPiece::DisengageRocket() {
  // Must come before the flag is cleared, because without the flag the projectile would not be
  // returned.
  ReturnPropellerProjectileToPool();
  IsConvertedToEngagedRocket = false;
  ChangePieceType(PieceType::Propeller, false, true);
}

void GenericPiece::ReturnPropellerProjectileToPool() {
  if (!IsConvertedToEngagedRocket || !propellerProjectileCreationController) return;
  PoolManager::ReturnToPool(*propellerProjectileCreationController);
  // Cleared so that a second call has nothing to return.
  propellerProjectileCreationController = nullptr;
}

void GenericPiece::HideVisual() {
  Piece::HideVisual();
  ReturnGlow();
}

void GenericPiece::RefreshGlowState(bool playInstantly) {
  // At most one glow call is pending. A new request replaces the old one, and 0 means none.
  MicroDelayedCall::Kill(std::exchange(_glowDelayedCallId, 0));
  if (!IsSpecial || !isGlowEnabled) return ReturnGlow();
  // No wait when asked to play instantly, 0.25 s after a change from another special piece,
  // otherwise 0.5 to 2 s at random so that the glows don't all start together.
  const float delay = playInstantly                           ? 0
                      : _isChangedToSpecialFromAnotherSpecial ? 0.25f
                                                              : Engine::VisualRandom().Range(0.5f, 2.0f);
  _glowDelayedCallId =
      Game::Common::Utils::DelayedCall(delay, Action<>(this, &GenericPiece::Glow), LevelManager::LevelUniqueId, false);
}

void GenericPiece::Glow() {
  // A fired piece stays hidden in its cell until its explosion is over.
  if (_specialPieceGlowParticle || CurrentHealth <= 0) return;
  const bool isDoubled =
      SpecialsUtils::IsDoubleColorBlasterLevel() && BoardUtils::IsAnyColorBlasterPieceType(GetPieceType());
  _specialPieceGlowParticle =
      isDoubled ? PoolManager::GetDoubleColorBlasterGlowParticle() : PoolManager::GetSpecialPieceGlowParticle();
  if (!_specialPieceGlowParticle) return;
  _specialPieceGlowParticle->SetParent(&GetObject(), false);
  // Scale and position are set after the parent, since they are relative to the piece.
  _specialPieceGlowParticle->GetTransform().SetLocalScale(1);
  _specialPieceGlowParticle->GetTransform().SetLocalPosition({});
}

void GenericPiece::ReturnGlow() {
  if (!_specialPieceGlowParticle) return;
  // Detached first, so that the pooled particle no longer hangs on this piece.
  _specialPieceGlowParticle->SetParent(PoolManager::GetParticleParentT(), false);
  PoolManager::ReturnParticleToPool(std::exchange(_specialPieceGlowParticle, nullptr));
}
