/*
 * Implements two screen transitions, both of which set a start state, start tweens and pass the
 * callback to EndWith. The first only scales a body up, while the second fades a canvas group and
 * may scale a body alongside. Each kills its earlier tweens before it starts, so that two runs
 * don't drive the same object.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/data/CurveOf.h"
#include "ui/framework/BaseTransitionComponent.h"
#include "ui/framework/FadeTransition.h"

ENGINE_COMPONENT(BaseTransitionComponent);
ENGINE_COMPONENT(FadeTransition);

namespace Tweens = Engine::Tweens;

void BaseTransitionComponent::Animate(Transform& target, const Action<>& callWhenFinished) {
  Object& body = containerTransform ? *containerTransform : target.GetObject();
  Tweens::Kill(this);
  body.GetTransform().SetLocalScale(0.97f);
  // The custom curve replaces only the easing. The start scale of 0.97 and the half second stay
  // the same.
  const Engine::Ease ease =
      useCustomAnimationCurve ? Engine::Ease(animationCurve) : Engine::Ease(Engine::Ease::OutElastic);
  EndWith(Tweens::Scale(body, 1, 0.5f).SetEase(ease).SetId(this), callWhenFinished);
}

void FadeTransition::Animate(Transform& target, const Action<>& callWhenFinished) {
  Object& screen = target.GetObject();
  auto* group = screen.Get<Engine::CanvasGroup>();
  // The group is added on first use, so a screen needs none in its template.
  if (!group) group = &screen.Add<Engine::CanvasGroup>();
  Tweens::Kill(group);
  if (scale != 1) {
    const Ref<Object> body = container ? container : Ref<Object>(screen);
    // This must come before the start scale is set, because the OnKill of an earlier tween puts
    // the scale back to 1.
    Tweens::Kill(body);
    body->GetTransform().SetLocalScale(isOut ? 1 : scale);
    // Restores the scale, which the next in-transition expects.
    Tweens::Scale(body, isOut ? scale : 1, duration).OnKill(this, [body] {
      if (body) body->GetTransform().SetLocalScale(1);
    });
  }
  group->alpha = isOut ? 1 : 0;
  EndWith(Tweens::Fade(*group, isOut ? 0 : 1, duration),
          Action<>(this, [group = Ref<Engine::CanvasGroup>(group), callWhenFinished] {
            // After a fade out this undoes the transparency before the callback runs, so a later
            // opening without a fade isn't invisible.
            if (group) group->alpha = 1;
            callWhenFinished();
          }));
}
