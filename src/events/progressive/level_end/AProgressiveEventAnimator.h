#pragma once
#include "engine/tween/Spline.h"
#include "engine/tween/Tween.h"
#include "events/progressive/ProgressiveEventBar.h"
#include "meta/rewards/items/MenuParticleManager.h"

// Base of the animators that fly an item between the middle of the screen and the bar of the progressive event.
class AProgressiveEventAnimator : public Component {
 public:
  Ref<Object> centerTransform;
  Ref<Object> itemContainer;  // moves and pops in; the widget inside it changes its size
  float moveDuration = 0.75f;
  float waitAfterShowUpDuration = 0.4f;

  bool Initialized() const { return static_cast<bool>(_fillBar); }
  void Initialize(ProgressiveEventBar& fillBar) { _fillBar = fillBar; }

 protected:
  Vec3 PlaceOf(const Object& object) const;  // in the animator's space
  // Widgets are scaled instead of resized, so that their texts follow.
  float ScaleToMatch(const Object& widget, const Object& other) const;
  // Keeps the shape of the curve and moves its ends onto the two objects.
  Engine::Tween Fly(Engine::Spline curve, const Object& from, const Object& to, const Engine::Ease& ease,
                    bool isReversed = false);
  Engine::Tween Resize(Object& widget, const Object& like, const Engine::Ease& ease, float multiplier = 1) const;

  void PlayParticle(MenuParticleType type, Object& anchor) const;
  void FinishParticles() const;
  static void PlayArrivalHaptic();

  Ref<ProgressiveEventBar> _fillBar;
  Engine::Sequence _sequence;

 private:
  BOOST_DESCRIBE_CLASS(AProgressiveEventAnimator, (Component),
                       (centerTransform, itemContainer, moveDuration, waitAfterShowUpDuration), (), ())
};
