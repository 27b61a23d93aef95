// The link, merge and hint animations of a piece.
#include "board/effects/particles/MultipleParticleSystemParent.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/hints/HintFx.h"
#include "board/hints/HintSystemRemoteSettings.h"
#include "board/items/ItemMeta.h"
#include "board/items/Shield.h"
#include "board/level/LevelManager.h"
#include "board/pieces/GenericPiece.h"
#include "board/play/BoardManager.h"
#include "engine/draw/DrawTweens.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/GameStatus.h"

using Engine::Ease;
using Engine::MaskMode;
using Game::Common::Constants::InitialVisualContainerScale;
namespace Tweens = Engine::Tweens;

namespace {

// The pulse swings 3% to either side of the normal size.
constexpr float LinkScaleUp = 1.03f, LinkScaleDown = 0.97f;
constexpr float LinkedParticleScale = 1.295f;
constexpr int HintOverPiece = 2;
constexpr Vec3 MergeShake{0.0155f / InitialVisualContainerScale.x, 0.0155f / InitialVisualContainerScale.x, 0};

bool IsSuperPowerSelected() { return BoardManager::Instance()->BoardState == BoardState::SuperPowerSelected; }

}  // namespace

// The hint is a separate renderer, so each change of the piece's order has to be repeated for it.
void GenericPiece::SetSortingOrder(int sortingOrder) {
  Piece::SetSortingOrder(sortingOrder);
  SetHintSortingOrder(sortingOrder);
}

void GenericPiece::ResetSortingOrder() {
  Piece::ResetSortingOrder();
  SetHintSortingOrder(ItemMeta->spriteSortingOrder);
}

void GenericPiece::SetHintSortingOrder(int sortingOrder) {
  if (!_isHintVisualActive) return;
  // With an order of 10 the hint is drawn at 12, while the effect is given the plain 10.
  hintVisualSpriteRenderer->order = sortingOrder + HintOverPiece;
  if (hintFx) hintFx->SetSortingOrders(sortingOrder);
}

void GenericPiece::FadeOutIcon(bool staysBright) {
  Piece::FadeOutIcon(staysBright);
  // The base call may have changed the sprite's order, so the hint follows the value it left
  // behind.
  SetHintSortingOrder(visualSpriteRenderer->order);
}

void GenericPiece::FadeInIcon() {
  Piece::FadeInIcon();
  SetHintSortingOrder(visualSpriteRenderer->order);
}

// A skeleton, where there is one, takes the place of the sprite, so just one of the two is set.
void GenericPiece::SetMaskOfVisual(MaskMode maskMode) {
  if (SpineController)
    SpineController->SetMaskInteraction(maskMode);
  else
    visualSpriteRenderer->maskMode = maskMode;
}

int GenericPiece::GetSortingOrderOfVisual() const {
  return SpineController ? SpineController->GetSortingOrder() : visualSpriteRenderer->order;
}

void GenericPiece::SetSortingOrderOfVisual(int sortingOrder) {
  if (SpineController) {
    SpineController->SetSortingOrder(sortingOrder);
  } else {
    visualSpriteRenderer->order = sortingOrder;
    // Only a piece drawn by its sprite moves the hint along. With a skeleton the hint keeps its
    // order.
    SetHintSortingOrder(sortingOrder);
  }
}

// A bubble grows and rises with its piece. Grass stays on the ground, or it would hide the piece.
Shield* GenericPiece::ShieldOverIt() const {
  Shield* shield = CurrentBoardCell ? CurrentBoardCell->GetShieldHighestPriority() : nullptr;
  // The shield must lie strictly above the normal order of pieces to count.
  return shield && shield->ItemMeta->spriteSortingOrder > ConstantsManager::SortingOrders().piece ? shield : nullptr;
}

void GenericPiece::ChangeSelectedState(bool state, bool changeSelectedSpriteState, bool shouldResetSortingOrders) {
  if (BoardManager::Instance() && IsSuperPowerSelected()) return;
  // The base is told not to reset the sorting order, because the part below does it together with
  // the mask and the shield.
  Piece::ChangeSelectedState(state, changeSelectedSpriteState, false);
  const bool isHintShown = _isHintVisualActive && hintFx && hintVisualSpriteRenderer->IsOn();
  if (state) {
    if (isHintShown && HintFx::IsAdvancedMixedFxActive) {
      // In the mixed mode the effect stays visible in both states. It is at full strength while
      // selected and goes back to a weaker alpha afterwards.
      hintFx->SetVisualActiveStatus(true);
      hintFx->SetColor(Color::White);
    } else if (isHintShown && HintFx::IsAdvancedLinkFxActive) {
      hintFx->SetVisualActiveStatus(true);
    }
    StartPulse();
    return;
  }
  if (isHintShown && HintFx::IsAdvancedMixedFxActive) {
    hintFx->SetVisualActiveStatus(true);
    hintFx->SetColor(Color::White.WithAlpha(ConstantsManager::ParticleConstants().advancedMixFxAlphaVal));
  } else if (hintFx && HintFx::IsAdvancedLinkFxActive && !BoardManager::Instance()->IsLinkStackEmpty()) {
    // In the link mode the effect is switched off here only while the link still holds pieces.
    hintFx->SetVisualActiveStatus(false);
  }
  // Left alone outside gameplay and in the pool, where the piece no longer belongs to the board.
  if (GameStatus::CurrentGameState == GameState::Gameplay && !IsInPool && shouldResetSortingOrders) {
    SetMaskOfVisual(MaskMode::VisibleOutside);
    const int order = ConstantsManager::SortingOrders().piece;
    // This can lower the piece but not raise it, so an order already below the normal one is kept.
    if (GetSortingOrderOfVisual() > order) SetSortingOrderOfVisual(order);
    // The shield was raised with the piece and has to come down with it.
    if (Shield* shield = ShieldOverIt()) shield->SetSortingOrder(shield->ItemMeta->spriteSortingOrder);
  }
  // The sequence is rewound and not killed, because StartPulse plays the same one again. The scale
  // is set separately, as a piece that was never selected has no sequence yet.
  _linkSequence.Rewind();
  GetTransform().SetLocalScale(1);
}

void GenericPiece::StartPulse() {
  // Later selections reuse the sequence, which Keep preserves for them.
  if (_linkSequence) {
    _linkSequence.Play();
    return;
  }
  GetTransform().SetLocalScale(1);
  // One round takes 0.6 s: 0.15 up to 1.03, 0.3 down to 0.97 and 0.15 back to 1. It ends where it
  // began, so the endless loop has no jump.
  _linkSequence = Tweens::NewSequence()
                      .Append(Tweens::Scale(GetObject(), LinkScaleUp, 0.15f).SetEase(Ease::OutSine))
                      .Append(Tweens::Scale(GetObject(), LinkScaleDown, 0.3f).SetEase(Ease::InOutSine))
                      .Append(Tweens::Scale(GetObject(), 1, 0.15f).SetEase(Ease::InSine))
                      .SetLoops(-1)
                      .Keep();
}

void GenericPiece::SetLinkSequenceTweenTimeScale(float timeScale) { _linkSequence.SetTimeScale(timeScale); }

void GenericPiece::SetPieceSelectedParticleSize(float multiplier) {
  const auto resize = [this, multiplier] { ResizeSelectedParticle(multiplier, false, 0); };
  Tweens::Call(0, Action<>(this, resize)).SetUnscaled();
}

void GenericPiece::ResizeSelectedParticle(float size, bool isRelative, float duration) {
  // -1 means that the piece has no selection particle of its own.
  if (SelectedParticle && SelectedParticleId != -1)
    SelectedParticle->ChangeSize(SelectedParticleId, size, isRelative, duration, Ease::Linear);
}

void GenericPiece::StopLinkSequences() {
  _linkSequence.Rewind();
  LastPieceLinkTween.Rewind();
}

// How far the grow animation has run, in seconds.
float GenericPiece::LinkScaleProgress() const {
  // Measured from the actual size, so it also holds when a grow or shrink was cut short. If the
  // full scale is 1.2 and the container stands at 1.1 times its initial size, 0.1 / 0.2 gives half
  // the duration. The clamp covers sizes outside that range.
  const float grown = visualContainer->GetTransform().LocalScale().x / InitialVisualContainerScale.x - 1;
  return std::clamp(grown / (AddedToLinkAnimScale() - 1), 0.0f, 1.0f) * AddedToLinkAnimDuration;
}

// The interval passed in is ignored in favour of the measured progress, which lets the growth go
// on from the current size.
void GenericPiece::StartAddedToLinkAnim(float) {
  if (IsSuperPowerSelected()) return;
  // A lowering still pending from an earlier removal would push the piece down while it is in the
  // link again.
  MicroDelayedCall::Kill(std::exchange(_resetSortingOrderDelayedCallDataId, 0));
  // Stopped before the size is measured, as it would go on changing the scale against the link
  // animation.
  SetFreeFromCageScaleTween.Kill();
  const float progress = LinkScaleProgress();
  // The shield gets the same progress as the piece, so the two grow in step.
  if (Shield* shield = ShieldOverIt()) shield->StartAddedToLinkAnim(progress);
  Piece::StartAddedToLinkAnim(progress);
  // The particle gets the time that is left: with a duration of 0.2 s and a progress of 0.05 s,
  // that is 0.15 s.
  ResizeSelectedParticle(LinkedParticleScale, true, AddedToLinkAnimDuration - progress);
  // The mask stays off until LowerAfterLink or ChangeSelectedState turns it on again.
  SetMaskOfVisual(MaskMode::Ignore);
  SetSortingOrderOfVisual(ConstantsManager::SortingOrders().pieceJustAddedToLink);
}

void GenericPiece::StopAddedToLinkAnim(bool isLinkFinished, ::PieceState pieceState, float) {
  if (IsSuperPowerSelected()) return;
  MicroDelayedCall::Kill(std::exchange(_resetSortingOrderDelayedCallDataId, 0));
  Shield* shield = ShieldOverIt();
  // After a finished link the piece itself neither shrinks nor gets a delayed lowering here. Just
  // the particle and the shield are reset.
  if (isLinkFinished) {
    ResizeSelectedParticle(1, false, 0);
    if (shield) shield->StopAddedToLinkAnim(true, pieceState, AddedToLinkAnimDuration);
    return;
  }
  // Shrinking takes as long as the growth had run, so a piece released after 0.05 s is back in
  // 0.05 s.
  const float progress = LinkScaleProgress();
  if (shield) shield->StopAddedToLinkAnim(false, pieceState, progress);
  Piece::StopAddedToLinkAnim(false, pieceState, progress);
  ResizeSelectedParticle(1, false, progress);
  // An order in between while it shrinks. A merging piece keeps the order that PrepareForMerge
  // gave it.
  if (!IsInPool && PieceState != ::PieceState::Merging)
    SetSortingOrderOfVisual(ConstantsManager::SortingOrders().pieceOnLink);
  const Action<> lower(this, &GenericPiece::LowerAfterLink);
  // Waits for the shrinking to end, so the piece doesn't drop behind its neighbours while it is
  // still enlarged.
  _resetSortingOrderDelayedCallDataId =
      Game::Common::Utils::DelayedCall(progress, lower, LevelManager::LevelUniqueId, false);
}

void GenericPiece::LowerAfterLink() {
  // The target of a super power is also in the Linking state, but nothing else would lower it.
  const bool isInLink = PieceState == ::PieceState::Linking && !IsSuperPowerSelected();
  // The piece may have been pooled, merged or linked again during the delay, and its order then
  // belongs to that new state.
  if (IsInPool || PieceState == ::PieceState::Merging || isInLink) return;
  SetMaskOfVisual(MaskMode::VisibleOutside);
  // A skeleton returns to the order it was set up with, a sprite to the one in its meta.
  if (GetSortingOrderOfVisual() > ConstantsManager::SortingOrders().linkablePiecesOnLinking)
    SetSortingOrderOfVisual(SpineController ? SpineController->InitialSortingOrder : ItemMeta->spriteSortingOrder);
}

void GenericPiece::PrepareForMerge() {
  // Set first, because StopAddedToLinkAnim and LowerAfterLink leave the sorting order alone once
  // they see this state.
  UpdatePieceState(::PieceState::Merging);
  SetFreeFromCageScaleTween.Kill();
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  // Shrinking and shaking both last for the two parts of the merge together, so they end at the
  // same moment.
  const float duration = constants.mergePart1Duration + constants.mergePart2Duration;
  Tweens::Scale(visualContainer, InitialVisualContainerScale, duration).SetEase(Ease::Linear);
  Tweens::ShakePosition(visualContainer, MergeShake, duration, 26, 45).SetEase(Ease::InOutBounce);
  SetSortingOrderOfVisual(ConstantsManager::SortingOrders().mergingPivotSpecialPiece);
  // The shield gets an order of its own for the merge, so that it stays matched to the raised
  // piece.
  if (Shield* shield = ShieldOverIt()) shield->SetSortingOrder(ConstantsManager::SortingOrders().mergingPivotBubble);
}

void GenericPiece::SetHintVisualSprite(Vec2 position, const Engine::Sprite& sprite, Color color,
                                       PieceType hintedSpecialPieceType) {
  if (!_isHintVisualActive) return;
  // Without this setting the hint keeps its current alpha, so a new sprite in the middle of a fade
  // doesn't make it jump.
  if (!HintSystemRemoteSettings::SpecialHintOnBasicPieces) color.a = hintVisualSpriteRenderer->color.a;
  hintVisualSpriteRenderer->GetTransform().SetLocalPosition(position);
  hintVisualSpriteRenderer->sprite = sprite;
  // In the mixed mode the colour passed in is dropped, and SetHintVisualStatus uses plain white
  // with its own alpha.
  if (!HintFx::IsAdvancedMixedFxActive) SetHintColor(color);
  if (hintFx) hintFx->SetSprites(GetPieceType(), hintedSpecialPieceType);
}

void GenericPiece::SetHintColor(Color color) {
  hintVisualSpriteRenderer->color = color;
  if (hintFx) hintFx->SetColor(color);
}

void GenericPiece::ShowHint(bool isShown, bool isFxShown) {
  hintVisualSpriteRenderer->SetOn(isShown);
  if (hintFx) hintFx->SetVisualActiveStatus(isFxShown);
}

void GenericPiece::SetHintVisualStatus(bool isActive, bool withFade) {
  if (!_isHintVisualActive) return;
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  // The mixed mode switches at once and ignores withFade.
  if (HintFx::IsAdvancedMixedFxActive) {
    ShowHint(isActive, isActive);
    const bool isLinking = PieceState == ::PieceState::Linking;
    hintVisualSpriteRenderer->color = Color::White.WithAlpha(isActive ? 1 : 0);
    // Hidden gives 0, shown on a linked piece gives 1, and shown on any other piece gives the
    // weaker alpha from the constants.
    if (hintFx)
      hintFx->SetColor(Color::White.WithAlpha(!isActive ? 0 : isLinking ? 1 : constants.advancedMixFxAlphaVal));
    return;
  }
  if (!withFade) {
    hintVisualSpriteRenderer->SetOn(isActive);
    if (hintFx && HintFx::IsAdvancedHintFxActive) hintFx->SetVisualActiveStatus(isActive);
    return;
  }
  // A repeated request in the same direction must not restart the fade.
  if (isActive ? _isHintVisualSpriteAppearing : _isHintVisualSpriteDisappearing) return;
  _isHintVisualSpriteAppearing = isActive;
  _isHintVisualSpriteDisappearing = !isActive;
  // The old fade has to go first, or its end could hide a hint that is just appearing.
  _hintVisualFadeSequence.Kill();
  // A hint that appears must be switched on before its alpha rises. One that disappears stays on
  // until the fade has ended.
  if (isActive)
    ShowHint(true,
             HintFx::IsAdvancedHintFxActive || (HintFx::IsAdvancedLinkFxActive && PieceState == ::PieceState::Linking));
  FadeHint(isActive, isActive ? constants.fadeInDuration : constants.fadeOutDuration);
}

void GenericPiece::FadeHint(bool isShown, float duration) {
  const float alpha = isShown ? 1 : 0;
  const auto finish = [this, alpha] {
    SetHintColor(hintVisualSpriteRenderer->color.WithAlpha(alpha));
    // The exact comparison holds because alpha is set to either 0 or 1 and isn't calculated.
    if (alpha == 0) ShowHint(false, false);
  };
  // A duration of 0 reaches the same end state without a tween.
  if (duration == 0) return finish();
  // The tween changes the renderer alone, so the effect copies the colour at each update.
  const auto copyColor = [this] {
    if (hintFx) hintFx->SetColor(hintVisualSpriteRenderer->color);
  };
  _hintVisualFadeSequence = Tweens::Fade(*hintVisualSpriteRenderer, alpha, duration)
                                .SetEase(Ease::Linear)
                                .OnUpdate(this, copyColor)
                                .OnComplete(this, finish);
}

void GenericPiece::PlaySpecialPieceHintMoveTween(Vec3 otherPiecePosition) {
  // Glow does nothing while a particle is present, so the old one must go back before a new one
  // can start without delay.
  ReturnGlow();
  RefreshGlowState(true);
  // This also centres the container, without which a repeated hint would start its swing from
  // wherever the last one stopped.
  StopSpecialPieceHintTween();
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const Vec3 position = GetTransform().Position();
  // Only the direction to the other piece matters. With a multiplier of 0.1, a piece 2 units to
  // the right moves this one 0.1 to the right.
  const Vec3 towards = Engine::Normalized(otherPiecePosition - position);
  _specialPieceHintMoveTween =
      Tweens::Move(visualContainer, position + towards * constants.specialPieceHintMoveDirectionMultiplier,
                   constants.specialPieceHintMoveDuration)
          .SetEase(constants.specialPieceHintMoveEase)
          .SetLoops(-1, Engine::LoopType::Yoyo);
}

void GenericPiece::StopSpecialPieceHintTween() {
  // Killing the endless swing leaves the container somewhere along its way, so its position is
  // reset by hand.
  _specialPieceHintMoveTween.Kill();
  visualContainer->GetTransform().SetLocalPosition({});
}
