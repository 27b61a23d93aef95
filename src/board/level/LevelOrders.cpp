/*
 * Decides which level comes next, in the normal game and in the endless league. LoadLevels first
 * puts the remote overrides into the loaded infos, then builds the order of ids, and last the
 * endless lists, which fall back on that order when no league data is saved. The getters turn the
 * saved progress, which counts from 1, into an index from 0 and start over at the end of a list.
 * Levels read ahead for the pool data go through a small cache.
 */
#include <algorithm>

#include "board/level/LevelManager.h"
#include "engine/base/Text.h"
#include "engine/data/Json.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/Constants.h"
#include "foundation/enums/EnumExtensions.h"
#include "foundation/utils/Lists.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/EndlessLeagueManager.h"

// The order of the levels.

namespace {

constexpr int LevelsOfDefaultOrder = 650, LevelsOfDefaultCycle = 35;

// Returns the listed ids that exist, in the order of the text. Unknown ids are logged.
std::vector<std::string> KnownLevels(std::string_view ids, const LevelInfos& levels, std::string_view warning) {
  std::vector<std::string> known;
  for (const std::string_view part : Engine::Split(Engine::Trim(ids), ',')) {
    // Skips the gaps left by doubled or trailing commas without a warning. Repeated ids stay in
    // the list.
    if (part.empty()) continue;
    std::string id(part);
    if (levels.Contains(id))
      known.push_back(std::move(id));
    else
      Log::Warning("{}{}", warning, id);
  }
  return known;
}

std::vector<std::string> DefaultOrder(const LevelInfos& levels) {
  std::vector<std::string> order;
  for (int number = 1; number <= LevelsOfDefaultOrder; ++number)
    if (std::string id = Format("DL{}", number); levels.Contains(id)) order.push_back(std::move(id));
  // If the infos hold none of DL1 to DL650, the ids are taken as the infos list them.
  if (order.empty()) order.assign(levels.Ids().begin(), levels.Ids().end());
  return order;
}

// An unplayable remote record does not replace the shipped level.
void ApplyOverrides(const std::string& config, LevelInfos& levels) {
  Engine::JsonValue records;
  std::string error;
  if (!Engine::ParseJson(config, records, error) || !records.IsList()) {
    Log::Error("LevelOverrideConfig cannot be read: {}", error.empty() ? "it is no list" : error);
    return;
  }
  for (const Engine::JsonValue& record : records.Items()) {
    // The try stands inside the loop, so a bad record costs itself and the following ones are
    // still applied.
    try {
      LevelJson level;
      if (!Engine::FromJson(record, level, error)) throw std::runtime_error(error);
      if (!level.id) throw std::runtime_error("it has no id");
      // The resulting level is dropped; the call serves as a test. It throws for a record that
      // cannot be read, and Set is then not reached.
      LevelJson::DeserializeLevelFromLevelJson(level);
      levels.Set(level);
    } catch (const std::exception& wrong) {
      Log::Error("A record of LevelOverrideConfig is left out: {}", wrong.what());
    }
  }
}

}  // namespace

void LevelManager::LoadLevels() {
  if (!IsInitialized()) {
    Log::Error("Level manager is not yet initialized!");
    return;
  }
  if (!_levelInfos || _levelInfos->Ids().empty()) {
    Log::Error("No LevelJson object could be found in LevelInfos asset!");
    return;
  }
  LevelInfos& levels = *_levelInfos;
  // Comes before the order, because KnownLevels checks the ids against the infos as the overrides
  // leave them.
  ApplyOverrides(RemoteConfigs::LevelOverrideConfig, levels);
  _levelIdOrder = KnownLevels(RemoteConfigs::LevelOrder, levels, "Invalid level id detected : ");
  if (_levelIdOrder.empty()) {
    Log::Error("LevelOrder names no level that there is");
    _levelIdOrder = DefaultOrder(levels);
  }
  // Cached levels may have been built from records that an override has just replaced.
  _cachedLevelListForPoolDataCoverage.clear();
  PrepareEndlessLeagueLevels();
}

const std::string& LevelManager::GetLevelIdInOrder(int number) const {
  // The order must not be empty, since its size is the divisor. With 650 levels, 649 gives the
  // last id and 650 the first again. A negative number is raised to 0, as the cast would turn it
  // into a huge index.
  return _levelIdOrder.at((static_cast<std::size_t>(std::max(number, 0))) % _levelIdOrder.size());
}

int LevelManager::GetNumberOf(const std::string& id) const {
  const auto found = std::ranges::find(_levelIdOrder, id);
  // For an id that is listed twice this is the first of its places.
  return found == _levelIdOrder.end() ? 0 : static_cast<int>(found - _levelIdOrder.begin()) + 1;
}

const std::string& LevelManager::GetLevelIdForPlayer() const {
  const int level = GlobalSaveData::_level;
  return GetLevelIdInOrder(level < 1 ? 1 : level - 1);
}

bool LevelManager::IsFinishedNormalLevels() const { return GlobalSaveData::_level > GetLevelCount(); }

void LevelManager::PrepareEndlessLeagueLevels() {
  // League data can arrive before LoadLevels has run. Nothing is built then, and LoadLevels calls
  // this method itself once the order exists.
  if (_levelIdOrder.empty()) return;
  LevelInfos& levels = *_levelInfos;
  const auto league = EndlessLeagueSaveData::SavedEndlessLeagueData();
  if (!league || league->leagueLevels.empty()) {
    _endlessCycleLevelIds.clear();
    // Without league data the cycle is cut from the middle of the normal order: with 650 levels it
    // takes the indices 325 to 359. A short order wraps around.
    for (int i = 0; i < LevelsOfDefaultCycle; ++i)
      _endlessCycleLevelIds.push_back(GetLevelIdInOrder(GetLevelCount() / 2 + i));
    return;
  }
  _endlessFirstLevelIds = KnownLevels(league->firstLevels, levels, "Invalid level id in endless league first levels: ");

  std::vector<std::string> normal, hard, veryHard;
  for (std::string& id : KnownLevels(league->leagueLevels, levels, "Invalid level id in endless league levels: ")) {
    const LevelJson* record = levels.Find(id);
    if (!record) continue;
    const auto difficulty = Game::Enum::ToLevelDifficulty(record->difficulty.value_or(""));
    auto& list = difficulty == LevelDifficulty::VH ? veryHard : difficulty == LevelDifficulty::H ? hard : normal;
    list.push_back(std::move(id));
  }
  const auto current = EndlessLeagueManager::GetEndlessLeagueData();
  // Added as unsigned numbers, so that a large sum wraps instead of overflowing a signed int.
  // Without current league data the season counts as 0.
  const auto seed = static_cast<std::uint32_t>(current ? current->seasonID : 0) +
                    static_cast<std::uint32_t>(Game::Common::Constants::EndlessLeagueFirstRandomSeed);
  for (auto* list : {&normal, &hard, &veryHard}) Game::Common::ShuffleWithSeed(*list, static_cast<std::int32_t>(seed));

  // Every sixth one is very hard, every third one hard.
  _endlessCycleLevelIds.clear();
  const std::size_t count = normal.size() + hard.size() + veryHard.size();
  std::size_t nextNormal = 0, nextHard = 0, nextVeryHard = 0;
  for (std::size_t place = 1; place <= count; ++place) {
    // Six is also a multiple of three, so the very hard case has to be chosen first below. Four
    // normal levels, one hard and one very hard give normal, normal, hard, normal, normal, very
    // hard.
    const bool isVeryHard = place % 6 == 0, isHard = place % 3 == 0;
    const auto& list = isVeryHard ? veryHard : isHard ? hard : normal;
    std::size_t& next = isVeryHard ? nextVeryHard : isHard ? nextHard : nextNormal;
    if (next < list.size()) _endlessCycleLevelIds.push_back(list[next++]);
  }
}

// The first levels are played once, then the cycle repeats. With 3 first levels and a cycle of 35,
// a saved index of 3 gives the last first level, 4 the start of the cycle, and 39 that start
// again, as (38 - 3) % 35 is 0.
std::string LevelManager::GetLevelIdForEndless() const {
  const std::size_t index = static_cast<std::size_t>(std::max(GlobalSaveData::_endlessLeagueLevelIndex - 1, 0));
  const std::size_t first = _endlessFirstLevelIds.size();
  if (index < first) return _endlessFirstLevelIds[index];
  if (!_endlessCycleLevelIds.empty()) return _endlessCycleLevelIds[(index - first) % _endlessCycleLevelIds.size()];
  Log::Error("The endless league has no levels");
  return GetLevelIdForPlayer();
}

void LevelManager::OnEndlessLeagueDataFetched() {
  const auto league = EndlessLeagueManager::GetEndlessLeagueData();
  // The first answer that has levels is used; the flag keeps later ones from rebuilding the lists.
  if (_isEndlessLeagueLevelIdOrderFetchedFromBackend || !league || league->leagueLevels.empty()) return;
  _isEndlessLeagueLevelIdOrderFetchedFromBackend = true;
  PrepareEndlessLeagueLevels();
}

std::vector<std::shared_ptr<Level>> LevelManager::GetNextPoolDataCoverageLevels() {
  std::vector<std::shared_ptr<Level>> levels;
  if (!_currentLevel || _levelIdOrder.empty()) return levels;
  for (int k = 0; k < PoolDataCalculationLevelCoverage; ++k) {
    const std::string id = EndlessLeagueManager::IsInEndlessLeague()
                               ? GetLevelIdForEndless()
                               : GetLevelIdInOrder(k + std::max(GlobalSaveData::_level, 1) - 1);
    if (auto level = GetCachedLevelForPoolDataCoverage(id)) levels.push_back(std::move(level));
  }
  return levels;
}

std::shared_ptr<Level> LevelManager::GetCachedLevelForPoolDataCoverage(const std::string& levelId) {
  auto& cache = _cachedLevelListForPoolDataCoverage;
  // Trimmed before the search, oldest entry first. With a coverage of 3 the cache may hold four
  // levels until the next call.
  if (static_cast<int>(cache.size()) > PoolDataCalculationLevelCoverage) cache.erase(cache.begin());
  for (const auto& [id, level] : cache)
    if (id == levelId) return level;
  auto level = ReadLevel(levelId);
  if (level) cache.emplace_back(levelId, level);
  return level;
}
