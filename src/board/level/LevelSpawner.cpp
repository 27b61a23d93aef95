/*
 * Picks the piece that drops into a column by trying its sources in order: the column's scripted
 * pieces, a mission piece missing from the board, and a weighted random draw. The chosen id then
 * passes through overrides, and a piece recorded in a report has the last word. Each accepted
 * piece goes into the column's generated list, whose length is also the position used to look up
 * the next recorded piece, so every spawn must be added there exactly once.
 */
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/level/LevelText.h"
#include "board/replay/ErrorReport.h"
#include "engine/base/Random.h"
#include "foundation/enums/EnumExtensions.h"

// Chooses the next piece that falls into a column.

namespace {
constexpr int RandomPiece = static_cast<int>(PieceType::Random);
}

// Null with health 1 means that the column gets no piece this way, and null with health -1 means
// that the chosen id has no meta.
Shared<PieceMeta> LevelManager::GetNextPieceMeta(int columnIndex, int& health) {
  health = 1;
  if (BoardUtils::IsColumnHasOutPointNavigation(columnIndex)) return nullptr;

  bool isFixed = false;
  int id = ChooseNextPiece(columnIndex, health, isFixed);
  if (id == RandomPiece) id = _currentLevel->GetRandomPieceIdWithWeights(columnIndex);
  // Once the level is won, a special piece that falls in would stay on the board without being fired.
  for (int draws = 0; draws < 20 && _currentLevel->IsAllMissionsCompleted() && BoardUtils::IsSpecialPiece(id); ++draws)
    id = _currentLevel->GetRandomPieceIdWithWeights(columnIndex);
  if (Game::Enum::RandomGroupsContains(id)) id = _randomGroupsDict.at(id);
  if (generateSamePiece) id = static_cast<int>(pieceTypeToGenerate);
  auto& generated = _currentLevel->generatedPiecesList.at(static_cast<std::size_t>(columnIndex));
  // The size before the push is the piece's position in its column: the first piece asks for 0,
  // the third for 2.
  if (const auto recorded = ErrorReport::GetGeneratedPiece(columnIndex, generated.size())) {
    id = recorded->id;
    health = recorded->health;
  }

  const Shared<PieceMeta> meta = MetaManager::TryGetPieceMeta(id);
  if (!meta) {
    health = -1;
    return nullptr;
  }
  const int type = static_cast<int>(meta->pieceType);
  // Fixed scripted pieces were already subtracted in CountPiecesToSpawn, so counting them here
  // would subtract them twice.
  if (!isFixed) _currentLevel->RandomPieceGenerated(type);
  // A level text or a report may say anything.
  if (health < 1 || health > LevelText::MostHealth) health = meta->maxHealth;
  generated.push_back({type, health});
  ErrorReport::AddGeneratedPiece(columnIndex, type, health);
  return meta;
}

int LevelManager::ChooseNextPiece(int columnIndex, int& health, bool& isFixed) {
  const std::size_t column = static_cast<std::size_t>(columnIndex);
  Level& level = *_currentLevel;
  if (column < level.extraPiecesList.size()) {
    int& next = _extraPieceIndexes.at(column);
    if (next < static_cast<int>(level.extraPiecesList[column].size())) {
      // The index moves on even when the entry is the random code, so each scripted entry is used
      // once.
      const SpawnedPiece piece = level.extraPiecesList[column][static_cast<std::size_t>(next++)];
      isFixed = piece.Id != RandomPiece && !Game::Enum::RandomGroupsContains(piece.Id);
      health = piece.Health;
      return piece.Id;
    }
  }
  // Below the valid range on purpose: the caller replaces it with the maximum health of the piece.
  health = -1;
  if (!level.ShouldCheckPieceWeightManipulationForMission.at(column)) return RandomPiece;

  _missingMissionPieces.clear();
  for (const int id : level.PieceIdsToUsePieceWeightManipulationForMission.at(column))
    if (!BoardUtils::IsThereAnyCellOnBoardAndExtraWithId(id)) _missingMissionPieces.push_back(id);
  const int count = static_cast<int>(_missingMissionPieces.size());
  // Several missing pieces share one draw that ignores their weights.
  return count == 0 ? RandomPiece : _missingMissionPieces[static_cast<std::size_t>(Engine::Random().Range(0, count))];
}
