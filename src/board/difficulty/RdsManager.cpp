/*
 * Adjusts a level's move count by comparing the tries the player needed lately with the tries
 * expected for those levels. OnLevelFinished passes results to RdsSaveData, LoadExpectedTries
 * builds the table of expected tries, and GetMoveCountForCurrentLevel brings both together through
 * WeightedPerformance and AdjustedMoveCount. Until the remote config has loaded, the component's
 * own table applies.
 */
#include "board/difficulty/RdsManager.h"

#include <cmath>

#include "board/difficulty/RdsRemoteConfigs.h"
#include "board/difficulty/RdsSaveData.h"
#include "board/grid/BoardSettings.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/signals/GameFlowSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"

ENGINE_COMPONENT(RdsManager);

namespace {

// Recent levels weigh more. `triesBefore(1)` is the number of tries of the last finished level.
template <class Tries>
float WeightedPerformance(const char* title, Tries triesBefore) {
  // At least 1, since n is a divisor below.
  const int count = std::max(RdsRemoteConfigs::RdsEffectiveLastGameCount, 1);
  const auto n = static_cast<float>(count);
  float total = 0;
  std::string terms;
  for (int j = 1; j <= count; ++j) {
    const float tries = triesBefore(count - j + 1);
    // The weights add up to 1, the oldest level having the smallest. For three levels with 1, 2
    // and 4 tries the total is (1 + 4 + 12) / 6 = 2.83, and the method returns a third of it,
    // 0.94. Expected and actual tries share this scale.
    total += tries * static_cast<float>(j) / (n * (n + 1) / 2);
    terms += Format("TryCount : {}, counter : {},", tries, j);
  }
  Log::Info("{} totalValue : {}", title + (" -> {" + terms + "}"), total);
  return total / n;
}

int AdjustedMoveCount(int level, int ownMoves) {
  RdsSaveData::PrintLastTryCounts();
  const float expected = RdsManager::GetLastGamesUserExpectedPerformance(level);
  const float actual = RdsManager::GetLastGamesUserPerformance();
  const float k = level < 50    ? RdsRemoteConfigs::RdsKConstantsBefore50
                  : level < 100 ? RdsRemoteConfigs::RdsKConstantsBetween50and100
                                : RdsRemoteConfigs::RdsKConstantsAfter100;
  Log::Info(
      "lastGamesUserExpectedPerformance : {}, lastGamesUserPerformance : {}, nextLevelMoveCount : {}, kConstants : {}",
      expected, actual, ownMoves, k);
  const auto own = static_cast<float>(ownMoves);
  // With 20 own moves, k = 2, 1 expected and 1.5 actual, the result is 20 + 1 = 21 before the
  // limits. The upper limit is applied last, so it wins if the two contradict each other.
  float moves = std::max(own - k * (expected - actual), RdsRemoteConfigs::RdsNextLvlMoveModifierLimitMin * own);
  moves = std::min(moves, RdsRemoteConfigs::RdsNextLvlMoveModifierLimitMax * own);
  // Written with a negation so that NaN fails too; converting such values to int is undefined.
  // GetMoveCountForCurrentLevel catches the exception.
  if (!(std::abs(moves) < 1e9f)) throw std::range_error("the result is no move count");
  // With a floor of 10, a result of 6 becomes 10 for a level of 20 moves and 8 for one of 8.
  const int rounded = static_cast<int>(std::nearbyint(moves));  // halves go to the even neighbour
  // The floor never lifts a level above its own move count.
  return rounded > RdsRemoteConfigs::RdsMinMoveCount ? rounded : std::min(ownMoves, RdsRemoteConfigs::RdsMinMoveCount);
}

}  // namespace

void RdsManager::OnCreated() {
  Singleton::OnCreated();
  // A second copy of the component adds no listeners, so a level is not counted twice.
  if (!IsInstance()) return;
  _expectedTries = levelExpectedTryCountDictionary;
  // The game manager listens first, so the level number has already risen when a win arrives here.
  Signals::Get<LevelFinished>().AddListener(this, &RdsManager::OnLevelFinished);
  Signals::Get<GameIsClosedOrCrashedOnGameplay>().AddListener(this, [] { OnLevelFinished(false); });
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, &RdsManager::LoadExpectedTries);
}

void RdsManager::LoadExpectedTries() {
  if (!RdsRemoteConfigs::RdsExpectedOverrideAllValues.empty()) {
    // The list stands for levels 1, 2, 3 and so on; levels past its end are expected to take 1
    // try.
    _expectedTries.clear();
    int level = 0;
    for (const float tries : RdsRemoteConfigs::RdsExpectedOverrideAllValues) _expectedTries[++level] = tries;
    return;
  }
  // Starts over from the component's table, so overrides of an earlier load do not linger.
  _expectedTries = levelExpectedTryCountDictionary;
  const auto overrides = RdsRemoteConfigs::GetRdsExpectedOverrideValues();
  if (!overrides) return;
  for (const auto& [key, tries] : *overrides) {
    if (const std::optional<int> level = Engine::ParseNumber(key))
      _expectedTries[*level] = tries;
    else
      Log::Error("RdsExpectedOverride has a key that is no level number: \"{}\"", key);
  }
}

void RdsManager::OnLevelFinished(bool isSuccess) {
  Log::Info("OnLevelFinished : {}", isSuccess ? "True" : "False");
  const Ref<BoardManager>& board = BoardManager::Instance();
  if (isSuccess && board && (board->IsSuperPowerUsed || board->IsContinueWithExtraMoveUsed)) {
    // A level that was won with help counts as needing at least the expected tries.
    const float expected = GetExpectedTryForLevel(GlobalSaveData::_level - 1);
    if (RdsSaveData::GetCurrentLevelTryCount() < expected) RdsSaveData::UpdateLastCompletedLevelTryCount(expected);
  }
  RdsSaveData::AddNewTryCount(isSuccess);
  RdsSaveData::PrintLastTryCounts();
}

float RdsManager::GetExpectedTryForLevel(int levelToCheck) {
  if (!Instance()) return 1;
  const auto found = Instance()->_expectedTries.find(levelToCheck);
  return found == Instance()->_expectedTries.end() ? 1 : found->second;
}

float RdsManager::GetLastGamesUserPerformance() {
  return WeightedPerformance(" User Performance", [](int levelsAgo) {
    // The last entry belongs to the level now being played and is passed over: with 5 entries, 1
    // level ago is index 3. Where the history is too short, 1 try is assumed.
    const auto index = std::ssize(RdsSaveData::LastTryCounts) - 1 - levelsAgo;
    return index < 0 ? 1 : RdsSaveData::LastTryCounts[static_cast<std::size_t>(index)];
  });
}

float RdsManager::GetLastGamesUserExpectedPerformance(int currentLevel) {
  return WeightedPerformance("User Expected Performance", [currentLevel](int levelsAgo) {
    return GetExpectedTryForLevel(currentLevel - levelsAgo);
  });
}

int RdsManager::GetMoveCountForCurrentLevel(int levelToTest, int moveCountToTest) {
  constexpr int movesAfterError = 30;
  if (BoardSettings::GetTesterMoveActiveStatus()) return 0;
  try {
    const auto ownMoves = [] { return LevelManager::Instance()->CurrentLevel()->maxMoveCount; };
    // With the system off the level's own count is returned, even if moveCountToTest is given.
    if (!RdsRemoteConfigs::RdsActive) return ownMoves();
    return AdjustedMoveCount(levelToTest == -1 ? GlobalSaveData::_level : levelToTest,
                             moveCountToTest == -1 ? ownMoves() : moveCountToTest);
  } catch (const std::exception& error) {
    Log::Error("The move count cannot be adjusted: {}", error.what());
    return movesAfterError;
  }
}
