/*
 * Replaces the current level with the next one. The old level's animations are finished first,
 * then an id is chosen and its record is read, with fallbacks when that fails. The new level then
 * becomes current, because the later steps work on it in place: random groups turn into colours,
 * shield missions are added, the level is reset and its moves may be adapted. The signal for the
 * new level comes near the end, once the counters are cleared.
 */
#include "board/connect_items/ConnectItemsGameModeRemoteSettings.h"
#include "board/connect_items/ConnectItemsGameModeSaveData.h"
#include "board/difficulty/RdsManager.h"
#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolDataCalculator.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/data/Json.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/enums/EnumExtensions.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/utils/Lists.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/EndlessLeagueManager.h"

// Creates the next level.

namespace {

const std::string TestLevelId = "-1";

// Tweens and delayed calls of the old level are finished while its board still exists, because their callbacks change
// that board. Any that they start are finished too.
void FinishTweensAndDelayedCalls(int levelUniqueId) {
  // The limit stops a callback that keeps starting new tweens from holding the game here forever.
  constexpr int enough = 100;
  for (int round = 0; round < enough; ++round) {
    // Passing true completes the tweens, so their callbacks run. These and the delayed calls may
    // start more tweens, which is why the check comes last and the round may repeat.
    Engine::Tweens::Kill(levelUniqueId, true);
    MicroDelayedCall::FinishGroupInstantly(levelUniqueId);
    if (!Engine::Tweens::IsActive(levelUniqueId)) return;
  }
  // After the last round the remaining tweens are dropped without being completed.
  Engine::Tweens::Kill(levelUniqueId);
  Log::Error("The tweens of level {} did not come to an end", levelUniqueId);
}

}  // namespace

void LevelManager::CreateLevel(const std::string& levelId) {
  if (BoardManager::Instance()) BoardManager::Instance()->PreCreateLevel();
  FinishTweensAndDelayedCalls(LevelUniqueId);
  PoolManager::ReturnActiveRocketsAndPropellersToPool();
  // Without a level order the current level stays, although its tweens and delayed calls are
  // already finished.
  if (_levelIdOrder.empty()) return;

  std::string id = levelId.empty() ? ChooseNextLevelId() : levelId;
  // A replayed level goes before any other and brings its own id, so the id chosen above is
  // dropped.
  std::shared_ptr<Level> level = ErrorReport::TakeReplayedLevel();
  if (level)
    id = ErrorReport::ErrorReportJson.setUp.levelId;
  else
    level = isDebugMode ? ReadTestLevel() : ReadLevel(id);
  // An unplayable level is replaced by the player's current level, and that one by the levels after it.
  if (!level) level = ReadLevel(id = GetLevelIdForPlayer());
  // With 100 levels and a player level of 105, the search starts at index 5 and makes up to 100
  // tries. A negative player level starts at 0. With no levels the body is not entered, so there
  // is no division by zero.
  for (int next = 0; !level && next < GetLevelCount(); ++next)
    level = ReadLevel(id = GetLevelIdInOrder(std::max(GlobalSaveData::_level, 0) % GetLevelCount() + next));
  if (!level) throw std::runtime_error("No level can be played");
  Log::Info("Creating Level with level Id : {}", id);

  ErrorReport::BeginLevelCreation(id, _levelInfos->Find(id));
  _currentLevel = std::move(level);
  // This writes colours into the cells of the current level, so the level has to be assigned
  // first.
  UpdateRandomGroupDictionary();
  // Missions are added before ResetLevel so that the reset already finds them in the list.
  CheckAndAddAutoMissions(*_currentLevel);
  _currentLevel->ResetLevel(id);
  MetaManager::ChooseMissionSprites(*_currentLevel);
  // This follows ResetLevel and overwrites the remaining moves. In the endless league the level
  // keeps its own move count.
  if (!EndlessLeagueManager::IsInEndlessLeague()) AdaptMoves();
  // Each column starts again at its first extra piece.
  _extraPieceIndexes.assign(static_cast<std::size_t>(_currentLevel->boardSize.x), 0);
  _tutorialMetaIndex = 0;
  _missionCompleteBlockRequestCount = 0;
  Level::ResetLevelSpecificCounters();
  PoolDataCalculator::UpdatePoolDataContainerForNextLevels();
  Signals::Get<LevelCreated>().Dispatch();
  BoardUtils::ResetRocketGenerations();
}

std::string LevelManager::ChooseNextLevelId() {
  const bool isEndless = EndlessLeagueManager::IsInEndlessLeague() && !_endlessCycleLevelIds.empty();
  // Debug mode goes before the endless league, which needs a filled cycle list. Either choice can
  // still be replaced by the two checks below.
  std::string id = isDebugMode ? TestLevelId : isEndless ? GetLevelIdForEndless() : GetLevelIdForPlayer();

  if (isPlayNewLevelElementTutorial) {
    const std::vector<std::string_view> ids = Engine::Split(newLevelElementTutorialLevels, ',');
    // The index moves on before it is used and wraps at the end. With three ids, 1 leads to 2, and
    // 2 leads to 3, which is out of range and becomes 0.
    const int next = newLevelElementTutorialUsageIndex + 1;
    newLevelElementTutorialUsageIndex = next >= 0 && next < static_cast<int>(ids.size()) ? next : 0;
    id = ids[static_cast<std::size_t>(newLevelElementTutorialUsageIndex)];
  }
  std::string connectLevelId;
  // This check comes last, so a connect level that has not been played yet replaces every earlier
  // choice.
  if (ConnectItemsGameModeRemoteSettings::IsGivenLevelAConnectLevel(GlobalSaveData::_level, connectLevelId) &&
      !ConnectItemsGameModeSaveData::IsCurrentLevelConnectItemsGameModeLevelPlayed()) {
    Log::Info("Current Level will be ConnectItemsGameMode !");
    id = connectLevelId;
  }
  return id;
}

// Empty when there is no such level or it is refused, which is logged.
std::shared_ptr<Level> LevelManager::ReadLevel(const std::string& levelId) const {
  const LevelJson* record = _levelInfos->Find(levelId);
  if (!record) {
    // For a level that exists, Find has already logged why its file could not be used.
    if (!HasLevel(levelId)) Log::Error("There is no level {}", levelId);
    return nullptr;
  }
  // A record that throws becomes a null level, which lets CreateLevel go on to its fallbacks.
  try {
    return LevelJson::DeserializeLevelFromLevelJson(*record);
  } catch (const std::exception& error) {
    Log::Error("{}", error.what());
    return nullptr;
  }
}

std::shared_ptr<Level> LevelManager::ReadTestLevel() const {
  LevelJson json;
  std::string error;
  // Unlike ReadLevel, a bad test level throws and no other level takes its place.
  if (!Engine::ReadJson(testLevel, json, error)) throw std::runtime_error("The test level cannot be read: " + error);
  return LevelJson::DeserializeLevelFromLevelJson(json);
}

void LevelManager::AdaptMoves() {
  Level& level = *_currentLevel;
  if (level.IsBonus() || level.IsConnectItems()) return;
  const int original = level.maxMoveCount;
  level.maxMoveCount = RdsManager::GetMoveCountForCurrentLevel(-1, -1);
  // Both counts are set together, so the level starts with exactly its new maximum.
  level.SetRemainingMoveCount(level.maxMoveCount);
  Log::Info("RDS For Level : {}, originalMaxMoveCount : {}, rdsCalculatedMoveCount : {}", level.id, original,
            level.maxMoveCount);
}

// Draws one colour for each group and writes it into the cells, so all cells of a group share a
// colour within a level. The draw is repeated for each created level.
void LevelManager::UpdateRandomGroupDictionary() {
  // The colours between these two are reached by adding to the first, so the ids of the five
  // colours must be consecutive.
  constexpr int firstColor = static_cast<int>(PieceType::Green), lastColor = static_cast<int>(PieceType::Purple);
  _randomGroupsDict.clear();
  const auto& excluded = _currentLevel->excludedRandomsDict;
  for (int group = static_cast<int>(PieceType::RandomGroupA); group <= static_cast<int>(PieceType::RandomGroupE);
       ++group) {
    // Only a group with exclusions can become purple.
    std::vector<int> colors{firstColor, firstColor + 1, firstColor + 2, firstColor + 3};
    if (const auto found = excluded.find(group); found != excluded.end()) {
      std::vector<int> left = colors;
      left.push_back(lastColor);
      std::erase_if(left, [&](int color) { return Game::Common::Contains(found->second.values, color); });
      // A group that excludes the first two colours draws from the other three, purple among them.
      // One that excludes all five keeps the four default colours.
      if (!left.empty()) colors = left;
    }
    _randomGroupsDict[group] =
        colors[static_cast<std::size_t>(Engine::Random().Range(0, static_cast<int>(colors.size())))];
  }

  const auto color = [this](int& id) {
    // Ids outside the random groups are left as they are.
    if (Game::Enum::RandomGroupsContains(id)) id = _randomGroupsDict.at(id);
  };
  for (const auto& cell : _currentLevel->boardCellMetas) {
    if (cell->pieceId) color(*cell->pieceId);
    if (auto* cage = dynamic_cast<CageObstacleExtra*>(cell->extra.get())) color(cage->itemType);
  }
}

// A mission for a shield generator also requires its shields to be cleared.
void LevelManager::CheckAndAddAutoMissions(Level& level) {
  constexpr std::size_t mostMissions = 3;
  // The limit is tested only once, on entry, so a level with three missions can still gain more.
  if (level.missions.size() > mostMissions) return;
  // Going backwards by index keeps the loop sound while push_back moves the list, and missions
  // added at the end are not visited.
  for (std::size_t i = level.missions.size(); i-- > 0;) {
    const std::vector<int> targets = level.missions[i]->GetTargetIds();
    for (const int target : targets) {
      const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(target);
      // The search covers missions added in earlier turns, so two generators of the same shield
      // add only one mission.
      if (meta && meta->isShieldGenerator && !level.IsInMissionTargets(meta->generatedShieldId))
        level.missions.push_back(std::make_shared<LevelMission>(0, meta->generatedShieldId));
    }
  }
}

// Makes the given level current with a reset and fresh column indexes only: groups, added
// missions, move adaptation and the signal are left out. The manager keeps ownership of the
// returned level.
Ref<Level> LevelManager::GetLevelWithTestTxt(std::shared_ptr<Level> level) {
  _currentLevel = std::move(level);
  _currentLevel->ResetLevel(TestLevelId);
  _extraPieceIndexes.assign(static_cast<std::size_t>(_currentLevel->boardSize.x), 0);
  return _currentLevel.get();
}
