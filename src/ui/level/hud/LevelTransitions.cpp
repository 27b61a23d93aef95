/*
 * Moves bars, popups and banners by setting a start state and tweening to the end state. Running
 * tweens of a moved object are killed first, so two of them never fight over one value. The caller
 * waits for callWhenFinished, so each Animate either calls it directly or hands it to the tween
 * that ends the transition.
 */
#include "ui/level/hud/LevelTransitions.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "player/GlobalSaveData.h"
#include "ui/framework/UIFrameHelper.h"

using Engine::Ease;
namespace Tweens = Engine::Tweens;

ENGINE_COMPONENT(BoardInTransitionComponent);
ENGINE_COMPONENT(BasePurchasePopupTransitionComponent);
ENGINE_COMPONENT(NoMoreLivesPopupInTransitionComponent);
ENGINE_COMPONENT(OutOfMoveInTransitionComponent);
ENGINE_COMPONENT(SuperPowerSelectedPanelInTransitionComponent);
ENGINE_COMPONENT(SuperPowerSelectedPanelOutTransitionComponent);

namespace {

// Slides the container in from outside the left edge. Its resting position is recorded on the first call.
Engine::Tween SlideFromLeft(Object& container, std::optional<float>& place, float seconds) {
  Engine::RectTransform& rect = container.GetRect();
  // Recorded once, because a later call may find the container halfway through a slide, and that
  // point would become its new resting place.
  if (!place) place = rect.AnchoredX();
  Tweens::Kill(&container);
  container.GetTransform().SetLocalScale(1);
  rect.SetAnchoredX(-UIFrameHelper::GetUIFrameCanvasWidth());
  return Tweens::AnchorX(rect, *place, seconds).SetEase(Ease::OutBack);
}

}  // namespace

void BoardInTransitionComponent::OnCreated() {
  // Animate moves the bar away from this place, so it must be read while the bar still rests
  // there.
  _topContainerOriginalYPos = topContainerTransformGo->GetRect().AnchoredY();
}

void BoardInTransitionComponent::Animate(Transform&, const Action<>& callWhenFinished) {
  const auto arrive = [callWhenFinished] {
    callWhenFinished();
    Signals::Get<BoardGamePlayWindowTopPartAnimFinishedSignal>().Dispatch();
  };
  // Without the slide, the callback and the signal still go out, so listeners hear of the end in
  // level 1 too.
  if (GlobalSaveData::Level() == 1) return arrive();
  Engine::RectTransform& bar = topContainerTransformGo->GetRect();
  Tweens::Kill(topContainerTransformGo.Get());
  // The start mirrors the resting offset: a bar that rests at -80 starts at 80.
  bar.SetAnchoredY(-_topContainerOriginalYPos);
  EndWith(Tweens::AnchorY(bar, _topContainerOriginalYPos, 0.35f).SetEase(animationCurve), Action<>(this, arrive));
}

void BasePurchasePopupTransitionComponent::Animate(Transform&, const Action<>& callWhenFinished) {
  const Engine::Tween gold = SlideFromLeft(*goldContainer, _goldContainerOriginalXPos, 0.45f);
  Tweens::Kill(windowContainer.Get());
  windowContainer->GetTransform().SetLocalScale(0.97f);
  const Engine::Tween window = Tweens::Scale(windowContainer, 1, 0.5f).SetEase(Ease::OutElastic);
  if (useCustomAnimationCurve) {
    gold.SetEase(goldContainerAnimationCurve);
    window.SetEase(windowAnimationCurve);
  }
  // The gold ends after 0.45 s and the window after 0.5 s. Custom curves wait for the window;
  // otherwise the end is reported while the window has 0.05 s left.
  EndWith(useCustomAnimationCurve ? window : gold, callWhenFinished);
}

void NoMoreLivesPopupInTransitionComponent::Animate(Transform& target, const Action<>& callWhenFinished) {
  // The base gets an empty callback, so callWhenFinished runs once, with the end of the gold's
  // slide.
  BaseTransitionComponent::Animate(target, {});
  const Engine::Tween gold = SlideFromLeft(*goldContainer, _goldContainerOriginalXPos, 0.45f);
  if (useGoldCustomAnimationCurve) gold.SetEase(goldContainerAnimationCurve);
  EndWith(gold, callWhenFinished);
}

void OutOfMoveInTransitionComponent::Animate(Transform&, const Action<>& callWhenFinished) {
  SlideFromLeft(*windowContainer, _windowContainerOriginalXPos, 0.5f);
  goldContainer->SetActive(true);
  Tweens::Kill(goldContainer.Get());
  goldContainer->GetTransform().SetLocalScale(0);
  // The gold waits at scale 0 for 0.3 s and is full size at 0.6 s, after the window's 0.5 s, so
  // its tween reports the end.
  EndWith(Tweens::Scale(goldContainer, 1, 0.3f).SetEase(Ease::OutBack).SetDelay(0.3f), callWhenFinished);
}

void SuperPowerSelectedPanelInTransitionComponent::OnCreated() {
  _topContainerOriginalYPos = topContainerTransformGo->GetRect().AnchoredY();
}

void SuperPowerSelectedPanelInTransitionComponent::Move(float from, float to, const Action<>& callWhenFinished) {
  Tweens::Kill(topContainerTransformGo.Get());
  Engine::RectTransform& banner = topContainerTransformGo->GetRect();
  banner.SetAnchoredY(from);
  EndWith(Tweens::AnchorY(banner, to, 0.3f).SetEase(animationCurve), callWhenFinished);
}

void SuperPowerSelectedPanelInTransitionComponent::Animate(Transform&, const Action<>& callWhenFinished) {
  topContainerTransformGo->SetActive(!TutorialManager::IsRunning());
  // No tween is started here, so the callback has to run at once or the caller would keep waiting.
  if (TutorialManager::IsRunning()) return callWhenFinished();
  Move(-_topContainerOriginalYPos, _topContainerOriginalYPos, callWhenFinished);
}

void SuperPowerSelectedPanelOutTransitionComponent::Animate(Transform&, const Action<>& callWhenFinished) {
  if (TutorialManager::IsRunning()) return callWhenFinished();
  // Starts from where the banner is now, so closing it in the middle of its way in does not make
  // it jump.
  Move(topContainerTransformGo->GetRect().AnchoredY(), -_topContainerOriginalYPos, callWhenFinished);
}
