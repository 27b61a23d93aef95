/*
 * Slides a panel from the mirrored height to its resting place, then runs the caller's callback
 * and announces the arrival with a signal.
 */
#include "ui/level/super_powers/SuperPowerInTransitionComponent.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "player/GlobalSaveData.h"

ENGINE_COMPONENT(SuperPowerInTransitionComponent);

void SuperPowerInTransitionComponent::Animate(Transform& target, const Action<>& callWhenFinished) {
  constexpr float duration = 0.35f;
  const auto arrive = [callWhenFinished] {
    callWhenFinished();
    Signals::Get<BoardGamePlayWindowBottomPartAnimFinishedSignal>().Dispatch();
  };
  // The callback and the signal still go out, only without the slide.
  if (GlobalSaveData::Level() == 1) return arrive();
  Engine::RectTransform& rect = target.GetObject().GetRect();
  // Stored on the first slide only, since a later call may find the panel partway.
  if (!_topContainerOriginalYPos) _topContainerOriginalYPos = rect.AnchoredY();
  Engine::Tweens::Kill(&target.GetObject());
  // A resting height of 120 gives a start at -120.
  rect.SetAnchoredY(-*_topContainerOriginalYPos);
  EndWith(Engine::Tweens::AnchorY(rect, *_topContainerOriginalYPos, duration).SetEase(animationCurve), {this, arrive});
}
