/*
 * Decides whether the rating question may be asked now and records the answer. The level signals
 * feed two pieces of state: the saved IsDue flag and a win streak held in memory. CanShow weighs
 * both against the level list, Show clears the flag and dispatches the request that opens the
 * popup, and the popup hands its rating to SetRateUsSubmitted. Initialize has to run first, since
 * CanShow is false while the list is empty.
 */
#include "ui/menu/rate_us/RateUsController.h"

#include "engine/base/Text.h"
#include "engine/storage/Preferences.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/utils/Lists.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

namespace {

const RemoteConfigDefinitionClass<RateUsRemoteConfigs> rateUsSettings;
const SaveDefinitionClass<RateUsSaveData> rateUsSave;
const StaticReset rateUsReset(&RateUsController::ResetStaticVariables);

constexpr const char* SubmittedPreference = "IsSubmitted";

// Parts that give no number are dropped. The default "11_31_46" becomes 11, 31, 46; the rest of
// the code takes the last entry as the highest, so the text must be in ascending order.
std::vector<int> ParseRateUsLevels(std::string_view text) {
  std::vector<int> levels;
  for (const std::string_view part : Engine::Split(text, '_'))
    if (const std::optional<int> level = Engine::ParseNumber(Engine::Trim(part))) levels.push_back(*level);
  return levels;
}

void RestartRateUsCycle() {
  RateUsSaveData::CyclicLastAskedDateTime = TimeManager::GetSystemTime();
  SaveManager::SaveClassAtFrameEnd<RateUsSaveData>();
}

}  // namespace

void RateUsController::Initialize() {
  // Removing first keeps a repeated Initialize from subscribing twice, which would count each win
  // double.
  Signals::Get<LevelChanged>().RemoveListener(&OnLevelChanged);
  Signals::Get<LevelChanged>().AddListener(&OnLevelChanged);
  Signals::Get<LevelFinished>().RemoveListener(&OnLevelFinished);
  Signals::Get<LevelFinished>().AddListener(&OnLevelFinished);

  _levelsToShownList = ParseRateUsLevels(RateUsRemoteConfigs::RateUsPopUpLevels);
  // With the default list, a player at level 50 who still has the NotAskedYet date would have a
  // negative time since the last ask and never reach 14 days. Restarting makes the wait begin now.
  if (!_levelsToShownList.empty() && GlobalSaveData::Level() > _levelsToShownList.back() &&
      RateUsSaveData::CyclicLastAskedDateTime > TimeManager::GetSystemTime())  // not asked yet, or the clock was ahead
    RestartRateUsCycle();
}

bool RateUsController::CanShow() {
  if (IsSubmitted() || _levelsToShownList.empty()) return false;
  const bool isDue = RateUsSaveData::IsDue || IsListedLevel();
  return (isDue && !RateUsSaveData::IsSubmitted) || CanShowForCyclicAsk();
}

bool RateUsController::IsListedLevel() { return Game::Common::Contains(_levelsToShownList, GlobalSaveData::Level()); }

// Calls back() on the level list, so the caller must have ruled out an empty one, as CanShow does.
bool RateUsController::CanShowForCyclicAsk() {
  using Settings = RateUsRemoteConfigs;
  // With the default threshold of 5 and the setting on, a rating of 3 keeps the question alive and
  // a 5 ends it.
  const bool asksAgain = Settings::AskUntilRateUsPopUpStar && RateUsSaveData::UserGivenStar < Settings::RateUsPopUpStar;
  if (RateUsSaveData::IsSubmitted && !asksAgain) return false;
  const std::chrono::duration<double, std::chrono::days::period> sinceLastAsk =
      TimeManager::GetSystemTime() - RateUsSaveData::CyclicLastAskedDateTime;
  return _sessionBasedWinStreakCounter >= Settings::RateUsPopupWinStreak &&
         GlobalSaveData::Level() > _levelsToShownList.back() && sinceLastAsk.count() >= Settings::RateUsPopupCycleDay;
}

void RateUsController::Show() {
  if (!CanShow()) return;
  RateUsSaveData::IsDue = false;
  // From the last listed level onwards, an ask also starts the wait for the next cyclic one.
  if (GlobalSaveData::Level() >= _levelsToShownList.back()) RestartRateUsCycle();
  SaveManager::SaveClassAtFrameEnd<RateUsSaveData>();
  Signals::Get<RequestShowRateUsPopup>().Dispatch();
}

void RateUsController::SetRateUsSubmitted(int givenRateUsStar) {
  RateUsSaveData::UserGivenStar = givenRateUsStar;
  RateUsSaveData::IsSubmitted = true;
  SaveManager::SaveClassAtFrameEnd<RateUsSaveData>();
}

bool RateUsController::IsSubmitted() { return Engine::Preferences::GetInt(SubmittedPreference) == 1; }

void RateUsController::SetIsSubmitted(bool isSubmitted) {
  Engine::Preferences::SetInt(SubmittedPreference, isSubmitted);
}

void RateUsController::OnLevelChanged() {
  ++_sessionBasedWinStreakCounter;
  if (!IsListedLevel()) return;
  // The flag is saved, so a question put off at level 11 can still be asked at level 12 or after a
  // restart.
  RateUsSaveData::IsDue = true;
  SaveManager::SaveClassAtFrameEnd<RateUsSaveData>();
}

void RateUsController::OnLevelFinished(bool isSuccess) {
  if (!isSuccess) _sessionBasedWinStreakCounter = 0;
}
