/*
 * Brings a loaded level into its starting state: cells, moves, scripted pieces, weights and
 * mission counts. The order in ResetLevel matters. Scripted texts are parsed before
 * CountPiecesToSpawn reads them, and ChooseWeights may replace the weight lists, so it runs before
 * the mission pieces are searched in them. The lists built for each column are indexed by column
 * number during spawning and must stay aligned.
 */
#include <numeric>

#include "board/grid/BoardSettings.h"
#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/level/Level.h"
#include "board/level/LevelManager.h"
#include "board/level/LevelText.h"
#include "foundation/utils/Lists.h"
#include "player/GlobalSaveData.h"

using Game::Common::AddIfNotExists;

namespace {

int SumOf(const std::vector<PieceWeight>& weights) {
  return std::accumulate(weights.begin(), weights.end(), 0,
                         [](int sum, const PieceWeight& weight) { return sum + weight.weight; });
}

// Parses a text such as "G,R:2": the pieces that a column spawns first. Items that are not pieces are skipped.
std::vector<SpawnedPiece> ReadSpawnedPieces(std::string_view text) {
  std::vector<SpawnedPiece> pieces;
  for (const std::string_view item : Engine::Split(text, ',')) {
    const std::vector<std::string_view> parts = Engine::Split(item, ':');
    const std::optional<int> id = LevelText::TryCode(parts[0]);
    if (!id) continue;
    const Shared<PieceMeta> meta = parts.size() > 1 ? nullptr : MetaManager::TryGetPieceMeta(*id);
    // An explicit health wins, then the maximum from the meta, then 1. "R:2" gives 2, while "R:x"
    // gives 0, which GetNextPieceMeta later replaces with the maximum health.
    pieces.push_back({*id, parts.size() > 1 ? LevelText::TryParseInt(parts[1]).value_or(0)
                           : meta           ? meta->maxHealth
                                            : 1});
  }
  return pieces;
}

// Mission targets among the weights: a column that lacks one on the board spawns it next.
std::vector<int> FindMissionPieces(const std::vector<std::shared_ptr<LevelMission>>& missions,
                                   const std::vector<PieceWeight>& weights) {
  // Basic pieces are left to the normal draw. A piece that serves two missions is listed once,
  // since a second entry would double its chance in ChooseNextPiece.
  std::vector<int> ids;
  for (const auto& mission : missions)
    for (const PieceWeight& weight : weights)
      if (!BoardUtils::IsBasicPiece(weight.pieceId) && mission->IsInTargetIds(weight.pieceId))
        AddIfNotExists(ids, weight.pieceId);
  return ids;
}

}  // namespace

void Level::ResetLevel(const std::string& levelId) {
  ++LevelManager::LevelUniqueId;
  id = levelId;
  _cellMatrix.assign(static_cast<std::size_t>(boardSize.x * boardSize.y), nullptr);
  // Cells lie column by column: on a board 9 high, location (2, 3) has index 2 * 9 + 3 = 21. A
  // location past the end of the matrix throws.
  for (const auto& cell : boardCellMetas)
    _cellMatrix.at(static_cast<std::size_t>(cell->location.x * boardSize.y + cell->location.y)) = cell;

  const bool countsUp = BoardSettings::GetTesterMoveActiveStatus() && !IsBonus();
  _remainingMoveCount = _remainingMoveCountBeforeMissionComplete = countsUp ? 0 : maxMoveCount;
  _isAllMissionsCompleted = false;

  extraPiecesList.clear();
  // A text without any valid item still adds an empty list, so the index remains the column
  // number.
  for (const std::string& column : extraPieces) extraPiecesList.push_back(ReadSpawnedPieces(column));
  generatedPiecesList.assign(static_cast<std::size_t>(boardSize.x), {});
  ChooseWeights();
  CountPiecesToSpawn();

  ShieldGeneratorCellMetasOnLevel.clear();
  // Walks the missions from last to first, so the generators end up in reverse mission order.
  for (auto mission = missions.rbegin(); mission != missions.rend(); ++mission)
    for (const int target : (*mission)->GetTargetIds())
      if (const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(target); meta && meta->isShieldGenerator)
        ShieldGeneratorCellMetasOnLevel.push_back(meta);
  MissionTargetIdsOnInitial.clear();
  for (const auto& mission : missions) MissionTargetIdsOnInitial.push_back(mission->metaId);

  ShouldCheckPieceWeightManipulationForMission.clear();
  PieceIdsToUsePieceWeightManipulationForMission.clear();
  for (const ColumnRule& rule : columnRules) {
    // The search uses the weights that the column will really draw from. The flag and the list are
    // pushed together because ChooseNextPiece reads both with the same column index.
    const std::vector<int> ids = FindMissionPieces(missions, rule.useDefault ? defaultPieceWeights : rule.pieceWeights);
    ShouldCheckPieceWeightManipulationForMission.push_back(!ids.empty());
    PieceIdsToUsePieceWeightManipulationForMission.push_back(ids);
  }
}

// A player on a losing streak gets easier weights.
void Level::ChooseWeights() {
  // The streak must reach the level's own threshold: with a threshold of 3, two losses change
  // nothing and three do. The level's flag and the global switch must both be on as well.
  const bool hasLostEnough =
      GlobalSaveData::_loseStreakCount >= loseStreakActivateCount && LevelManager::IsActiveLoseStreakManipulation;
  _isLoseProtectionActivated = isActiveLoseStreakManipulation && hasLostEnough;
  // Replaces the list in place, so the total has to be summed afterwards.
  if (_isLoseProtectionActivated) defaultPieceWeights = loseStreakPieceWeights;
  _defaultTotalWeight = SumOf(defaultPieceWeights);

  _columnTotalWeights.clear();
  for (ColumnRule& rule : columnRules) {
    if (_isLoseProtectionActivated && !rule.useDefaultLoseStreakManipulation)
      rule.pieceWeights = rule.loseStreakPieceWeights;
    // Columns that use the default weights get a total too, which keeps the indexes in step with
    // columnRules.
    _columnTotalWeights.push_back(SumOf(rule.pieceWeights));
  }
}

// Scripted pieces count as spawned for the missions from the start.
void Level::CountPiecesToSpawn() {
  _remainingSpawnPieceCounts.clear();
  for (const auto& mission : missions) {
    // A mission for 10 with three matching scripted pieces leaves 7 to be counted by
    // RandomPieceGenerated. The match is a bool, so each piece subtracts 0 or 1.
    int count = mission->count;
    for (const auto& column : extraPiecesList)
      for (const SpawnedPiece& piece : column)
        if (const std::optional<int> counted = CountedId(piece.Id)) count -= mission->IsInTargetIds(*counted);
    _remainingSpawnPieceCounts.push_back(count);
  }
}
