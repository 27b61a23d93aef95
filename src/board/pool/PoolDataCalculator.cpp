/*
 * Works out how many objects of each item the coming levels need, so that pools can be sized
 * before play. Each level is counted by itself, from its cells, its extra pieces and its piece
 * weights. The largest count of each item over the levels is kept, the skeleton counts are derived
 * from these, and both go to the container that the pools read.
 */
#include "board/pool/PoolDataCalculator.h"

#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/level/LevelText.h"
#include "engine/base/Text.h"

namespace {

using Counts = PoolDataContainer::MetaCounts;

void Count(Counts& counts, const Shared<ItemMeta>& meta) {
  PoolDataCalculator::IncrementOrCreateInDictionary(counts, meta);
}

// A cell counts its obstacle only if it has no piece. An id of 0 means the same as no id. Shields,
// navigation items and the content of a cage are counted in addition.
void CountCell(Counts& counts, const BoardCellMeta& cell) {
  if (const int piece = cell.pieceId.value_or(0))
    Count(counts, MetaManager::TryGetPieceMeta(piece));
  else if (const int obstacle = cell.obstacleId.value_or(0))
    Count(counts, MetaManager::TryGetObstacleMeta(obstacle));
  for (const ShieldInfo& shield : cell.shieldInfos) Count(counts, MetaManager::TryGetShieldMeta(shield.shieldType));
  if (const int navigation = cell.navigationId.value_or(0))
    Count(counts, MetaManager::TryGetNavigationMeta(navigation));
  if (const auto* cage = dynamic_cast<const CageObstacleExtra*>(cell.extra.get()))
    Count(counts, MetaManager::TryGetCellMeta(cage->itemType));
}

// Weights do not say how many pieces will appear, so each listed piece is only made sure of an
// entry; a count that it already has stays unchanged.
void Ensure(Counts& counts, const std::vector<PieceWeight>& weights) {
  for (const PieceWeight& weight : weights)
    PoolDataCalculator::CreateInDictionary(counts, MetaManager::TryGetPieceMeta(weight.pieceId));
}

}  // namespace

void PoolDataCalculator::UpdatePoolDataContainerForNextLevels() {
  LastCalculatedPoolDataContainer = PoolDataContainer();
  LevelManager& levels = *LevelManager::Instance();
  const Ref<Level> current = levels.CurrentLevel();
  Counts total;
  const auto add = [&total](const Level& level) {
    for (const auto& [meta, count] : CountItems(level)) {
      // The maximum is taken, not the sum: levels with 12 and 30 of one item need 30, not 42, as
      // the objects of one level can be reused in the next.
      int& most = total[meta];
      most = std::max(most, count);
    }
  };
  bool isCurrentCovered = false;
  for (const auto& level : levels.GetNextPoolDataCoverageLevels()) {
    isCurrentCovered = isCurrentCovered || level->id == current->id;
    add(*level);
  }
  // The coverage list may leave out the level being played, whose items are needed first of all.
  if (!isCurrentCovered) {
    Log::Info("Current Level was not in coverage so adding it to coverage list : {}", current->id);
    add(*current);
  }
  LastCalculatedPoolDataContainer.UpdatePoolData(total, CountSkeletons(total));
}

Counts PoolDataCalculator::CountItems(const Level& level) {
  Counts counts;
  for (const auto& cell : level.boardCellMetas) CountCell(counts, *cell);
  // Each entry is separated by a comma, and only the part before its colon is read as the code of
  // a piece. Entries whose code is unknown are skipped.
  for (const std::string& column : level.extraPieces)
    for (const std::string_view piece : Engine::Split(column, ','))
      if (const auto id = LevelText::TryCode(Engine::Split(piece, ':').front()))
        Count(counts, MetaManager::TryGetPieceMeta(*id));
  for (const ColumnRule& rule : level.columnRules) {
    if (!rule.useDefault) Ensure(counts, rule.pieceWeights);
    if (!rule.useDefaultLoseStreakManipulation) Ensure(counts, rule.loseStreakPieceWeights);
  }
  // Weights are handled after everything that is counted. Done earlier, they would leave a 1 that
  // the counting then raises to 2 for a single piece.
  Ensure(counts, level.defaultPieceWeights);
  Ensure(counts, level.loseStreakPieceWeights);
  return counts;
}

// Items that share a skeleton do not add up: the first one in the order of the map sets the
// number.
PoolDataContainer::SpineCounts PoolDataCalculator::CountSkeletons(const Counts& total) {
  PoolDataContainer::SpineCounts counts;
  for (const auto& [meta, count] : total)
    if (meta->skeleton != SpineAnimationType::None && PoolDataContainer::DoesItemMetaExistInTypePoolList(*meta))
      AddToDictionaryIfNotContainsKey(counts, meta->skeleton, count);
  return counts;
}

void PoolDataCalculator::IncrementOrCreateInDictionary(Counts& counts, const Shared<ItemMeta>& meta) {
  if (!meta) return;
  // A new entry starts at 0 and becomes 1 here. The call below therefore leaves the count alone
  // and serves only to reach the successors.
  ++counts[meta];
  CreateInDictionary(counts, meta);
}

// Successors are followed recursively but get just one entry each, so ten generators of a shield
// still ask for one shield. The chain of successors has to end, because an item that already has
// an entry is followed all the same.
void PoolDataCalculator::CreateInDictionary(Counts& counts, const Shared<ItemMeta>& meta) {
  if (!meta) return;
  counts.emplace(meta, 1);
  // The item's successor needs its pool and its particles too.
  const auto* cell = dynamic_cast<const CellMeta*>(meta.get());
  if (cell && cell->isShieldGenerator)
    CreateInDictionary(counts, MetaManager::TryGetShieldMeta(cell->generatedShieldId));
  if (cell && cell->isItemSpawner) CreateInDictionary(counts, MetaManager::TryGetObstacleMeta(cell->spawnedItemId));
}

void PoolDataCalculator::AddToDictionaryIfNotContainsKey(PoolDataContainer::SpineCounts& counts,
                                                         SpineAnimationType type, int value) {
  counts.emplace(type, value);
}
