#pragma once
#include <cstdint>

#include "engine/base/Describe.h"
#include "engine/text/Label.h"
#include "foundation/Names.h"

// Shows how much time is left until a moment of the local clock.
class TimerWidget : public Component {
 public:
  Ref<Engine::Label> timerText;

  Event<> OnTimerEnd;

  void SetWaitUntil(DateTime localTime);  // it ends at once when less than a second is left

  void OnFrame() override { Count(); }

 private:
  void Count();

  DateTime _end;
  std::int64_t _shownSeconds = -1;
  bool _isCompleted = true;
  BOOST_DESCRIBE_CLASS(TimerWidget, (Component), (timerText), (), ())
};
