#pragma once
#include "engine/canvas/RectTransform.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Reveals a flame image from left to right by widening its mask when a skeleton's animation sends an event.
class FireController : public Component {
 public:
  static constexpr const char* RevealEvent = "yourEventName";

  float fireRevealTime = 1;
  Ref<Engine::SkeletonGraphic> triggerSource;  // may be empty

  void RevealAnimation(Engine::RectTransform& fireMask, float revealTime);
  void ResetAnimation(Engine::RectTransform& fireMask, const Engine::Tween& revealTween) const;

  void OnCreated() override;

 private:
  Engine::Tween _revealTween;
  Vec2 _fireMaskInitialSize;

  BOOST_DESCRIBE_CLASS(FireController, (Component), (fireRevealTime, triggerSource), (), ())
};
