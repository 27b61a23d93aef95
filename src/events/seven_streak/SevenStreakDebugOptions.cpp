/*
 * Adds debug controls that set the seven streak step or play a win or a loss. Each one first
 * passes RequireClimb(), then changes the event state, and opens the popup last with the matching
 * animation.
 */
#include <stdexcept>

#include "engine/device/DebugOption.h"
#include "events/seven_streak/SevenStreakEventConstants.h"
#include "events/seven_streak/SevenStreakEventManager.h"

namespace {

// Throws unless the manager exists and the event is joined. Callers run it first, so a refused
// action leaves the saved state untouched.
SevenStreakEventManager& RequireClimb() {
  if (!SevenStreakEventManager::Instance() || SevenStreakSave::state != SevenStreakEventState::Joined)
    throw std::runtime_error("the player has not joined the seven streak");
  return *SevenStreakEventManager::Instance();
}

void UpdateStageIndexUsingTempValue(int step) {
  // Called for its check alone; the step is written straight to the save fields, without the
  // manager's win or loss handling.
  RequireClimb();
  SevenStreakSave::currentIndex = step;
  SevenStreakEventManager::ShowPopup(SevenStreakEventPopupAnimationState::None);
}

void IncreaseStageAndPlayAnimation() {
  RequireClimb().DoActionForLevelCompleted();
  SevenStreakEventManager::ShowPopup(SevenStreakEventPopupAnimationState::Progress);
}

void StartPlayLoseAnimation() {
  RequireClimb().DoActionForLevelLost();
  SevenStreakEventManager::ShowPopup(SevenStreakEventPopupAnimationState::Lose);
}

// The highest step on offer is one below TotalStageCount, as steps count from 0 here.
const Engine::DebugOption SevenStreakOptions[] = {
    Engine::DebugOption::Number(
        "Events", "seven-streak-step", 0, SevenStreakEventConstants::TotalStageCount - 1,
        [] { return SevenStreakSave::currentIndex; }, UpdateStageIndexUsingTempValue),
    Engine::DebugOption::Button("Events", "seven-streak-win", IncreaseStageAndPlayAnimation),
    Engine::DebugOption::Button("Events", "seven-streak-lose", StartPlayLoseAnimation),
};

}  // namespace
