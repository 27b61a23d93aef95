/*
 * Draws piece ids by weight and retires mission pieces once enough of them have spawned. A draw
 * uses the column's own rule if it has one and the default weights otherwise. Each counted spawn
 * lowers the remaining count of the missions it serves, and the spawn that brings a count to zero
 * also clears the matching willZero weights. Each stored total must stay equal to the sum of its
 * list, because Draw takes its range from it.
 */
#include <algorithm>

#include "board/items/MetaManager.h"
#include "board/level/Level.h"
#include "engine/base/Random.h"

namespace {

// Returns -1 when there are no weights.
int Draw(const std::vector<PieceWeight>& weights, int total) {
  const int drawn = Engine::Random().Range(0, total);
  int sum = 0;
  // With weights 3, 5 and 2, a drawn 3 passes over the first piece, since 3 > 3 is false, and
  // picks the second at 8. A weight of 0 never raises the sum, so its piece cannot be picked.
  for (const PieceWeight& weight : weights)
    if ((sum += weight.weight) > drawn) return weight.pieceId;
  return -1;
}

bool HasWillZero(const std::vector<PieceWeight>& weights) {
  return std::any_of(weights.begin(), weights.end(),
                     [](const PieceWeight& weight) { return weight.willZero && weight.weight > 0; });
}

}  // namespace

int Level::GetRandomPieceIdWithWeights(int columnIndex) const {
  const std::size_t column = static_cast<std::size_t>(columnIndex);
  if (HasColumnRuleAtGivenColumnIndex(columnIndex)) {
    const int piece = Draw(columnRules[column].pieceWeights, _columnTotalWeights.at(column));
    // A column rule that yields nothing falls through to the default weights.
    if (piece != -1) return piece;
  }
  return Draw(defaultPieceWeights, _defaultTotalWeight);
}

bool Level::HasColumnRuleAtGivenColumnIndex(int columnIndex) const {
  return !columnRules.at(static_cast<std::size_t>(columnIndex)).useDefault;
}

bool Level::HasMissionWillZero() const {
  return HasWillZero(defaultPieceWeights) || std::any_of(columnRules.begin(), columnRules.end(), [](const auto& rule) {
           return !rule.useDefault && HasWillZero(rule.pieceWeights);
         });
}

// A spawner piece counts as the item that it spawns.
std::optional<int> Level::CountedId(int pieceId) {
  const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(pieceId);
  if (!meta) return {};
  return meta->isItemSpawner ? meta->spawnedItemId : pieceId;
}

void Level::RandomPieceGenerated(int pieceId) {
  const std::optional<int> counted = CountedId(pieceId);
  if (!counted) return;
  for (std::size_t i = 0; i < missions.size(); ++i) {
    int& remaining = _remainingSpawnPieceCounts.at(i);
    // The decrement stands last so that it runs only for a matching mission with pieces left. Only
    // the step from 1 to 0 goes on to the cleanup.
    if (remaining <= 0 || !missions[i]->IsInTargetIds(*counted) || --remaining > 0) continue;
    RemoveWillZeroWeights(*missions[i]);
    // Without this, ChooseNextPiece would keep forcing a piece whose mission has enough.
    for (std::vector<int>& ids : PieceIdsToUsePieceWeightManipulationForMission)
      std::erase_if(ids, [&](int id) { return missions[i]->IsInTargetIds(id); });
  }
}

void Level::RemoveWillZeroWeights(const LevelMission& mission) {
  const auto remove = [&](std::vector<PieceWeight>& weights, int& total) {
    for (PieceWeight& weight : weights) {
      const std::optional<int> counted = weight.willZero ? CountedId(weight.pieceId) : std::nullopt;
      // Zeroes the weight and takes its old value off the total in one step: clearing the 5 in 3,
      // 5, 2 turns 10 into 5.
      if (counted && mission.IsInTargetIds(*counted)) total -= std::exchange(weight.weight, 0);
    }
  };
  for (std::size_t i = 0; i < columnRules.size(); ++i) {
    remove(columnRules[i].pieceWeights, _columnTotalWeights.at(i));
    // A column with nothing left to draw uses the default weights from now on.
    if (_columnTotalWeights[i] < 1) columnRules[i].useDefault = true;
  }
  remove(defaultPieceWeights, _defaultTotalWeight);
}

void Level::ChangeRemainingSpawnPieceCount(int missionIndex, int amount) {
  _remainingSpawnPieceCounts.at(static_cast<std::size_t>(missionIndex)) += amount;
}
