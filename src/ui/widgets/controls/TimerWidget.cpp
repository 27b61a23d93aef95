/*
 * Counts down to a set moment each frame, but rewrites the label just when the whole second
 * changes.
 */
#include "ui/widgets/controls/TimerWidget.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/utils/DisplayTexts.h"
#include "sdk/core/util/TimeManager.h"

ENGINE_COMPONENT(TimerWidget);

void TimerWidget::SetWaitUntil(DateTime localTime) {
  _end = localTime;
  _isCompleted = false;
  // No real count is -1, so the first Count writes the text.
  _shownSeconds = -1;
  Count();
}

void TimerWidget::Count() {
  if (_isCompleted) return;
  const auto left = std::max(_end - TimeManager::GetSystemTime(), std::chrono::microseconds(0));
  const std::int64_t seconds = std::chrono::floor<std::chrono::seconds>(left).count();
  if (seconds != _shownSeconds && timerText) timerText->text = Game::Common::ToDisplayTimeWithDay(left, -1);
  _shownSeconds = seconds;
  if (seconds > 0) return;
  // Set before the event, so a listener may start a new wait.
  _isCompleted = true;
  OnTimerEnd.Raise();
}
