#pragma once
#include "engine/objects/Object.h"
#include "engine/tween/Ease.h"
#include "foundation/Names.h"

// Turns the hand of a clock icon by a quarter for each tick of a timer. "menu/Clock" is a timer that has one.
class ClockIconAnimator : public Component {
 public:
  Ref<Object> pointer;
  Engine::Ease animationCurve;
  bool playWithoutTrigger = false;  // ticks by itself once a second

  void TriggerChange();

  void OnFrame() override;

 private:
  float _latestAngle = 0, _playWithoutTriggerTimer = 0;

  BOOST_DESCRIBE_CLASS(ClockIconAnimator, (Component), (pointer, animationCurve, playWithoutTrigger), (), ())
};
