/*
 * Decides whether a boost day runs and keeps its win counter. CanBeActive is more than a query: it
 * may clear the counter and save, so CountWin calls it before counting.
 */
#include "events/boosts/BoostDay.h"

#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"

bool BoostDay::CanBeActive() {
  if (isForced) return true;
  const EventDays& allowed = days.Of(activeDays);
  if (!isEnabled || GlobalSaveData::Level() < activeLevel || !EventUtils::CheckForDaySuitabilityForEvent(allowed)) {
    ResetCurrentStreak(true);
    return false;
  }
  // An event that runs every day has no end, so its counter is kept.
  const std::optional<DateTime> finish = EventUtils::GetEventFinishDate(allowed);
  if (allowed.size() != 7 && finish && *finish != eventFinishDate) {
    eventFinishDate = *finish;
    ResetCurrentStreak(true);
  }
  return true;
}

bool BoostDay::CountWin() {
  if (!CanBeActive()) return false;
  // With a requirement of 3, the third win raises the flag and returns true; the fourth is counted
  // but returns false.
  if (++currentStreak == winRequirement) isEventJustActivated = true;
  Save();
  return currentStreak <= winRequirement;
}

void BoostDay::ResetCurrentStreak(bool forceReset) {
  const int streak = CountsOnlyStreaks() || forceReset ? 0 : currentStreak;
  // CanBeActive comes here on each call while the event is off, so an unchanged state is not saved
  // again.
  if (streak == currentStreak && !isEventJustActivated) return;
  isEventJustActivated = false;
  currentStreak = streak;
  Save();
}

void BoostDay::Save() const { SaveManager::SaveClassAtFrameEnd(saveClass); }
