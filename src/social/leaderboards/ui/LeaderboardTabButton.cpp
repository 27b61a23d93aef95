/*
 * Drives the countdown on the weekly tab. A signal brings the seconds that are left, which become
 * an end time, and OnFrame rewrites the label from it about once a second until the time is up and
 * the timer hides itself.
 */
#include "social/leaderboards/ui/LeaderboardTabButton.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "sdk/core/util/TimeManager.h"

ENGINE_COMPONENT(LeaderboardTabButton);
ENGINE_COMPONENT(LeaderboardTabButtonWeekly);

void LeaderboardTabButtonWeekly::OnCreated() {
  timer->SetActive(false);
  Signals::Get<UI::Panels::Leaderboard::UpdateWeeklyLeaderboardTabButtonTimer>().AddListener(
      this, &LeaderboardTabButtonWeekly::OnUpdateWeeklyLeaderboardTabButtonTimer);
}

void LeaderboardTabButtonWeekly::OnUpdateWeeklyLeaderboardTabButtonTimer(int seconds) {
  _endTime = TimeManager::GetSystemTime() + std::chrono::seconds(seconds);
  // Zero makes the next frame that takes any time write the label, without waiting a second.
  _updateTimeValue = 0;
  timer->SetActive(seconds > 0);
}

void LeaderboardTabButtonWeekly::OnFrame() {
  // The interval counts down only while the timer is shown. From 1, frames of 0.25 seconds give
  // 0.75, 0.5, 0.25 and 0, and the fifth goes below zero and updates.
  if (!timer->IsSetActive() || (_updateTimeValue -= Time::Delta()) >= 0) return;
  _updateTimeValue = 1;
  // Measured from the end time, so uneven frames do not add up to an error.
  const auto left = _endTime - TimeManager::GetSystemTime();
  if (left.count() <= 0) return timer->SetActive(false);
  remainingTimeText->text = Game::Common::ToDisplayTimeWithDay(left, 2);
  clockIconAnimator->TriggerChange();
}
