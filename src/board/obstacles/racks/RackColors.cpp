/*
 * Finds the piece colours that a level can use and draws from them, so that obstacles without a
 * record of their own get colours that fit the level.
 */
#include "board/obstacles/racks/RackColors.h"

#include "board/level/LevelManager.h"
#include "engine/base/Random.h"
#include "foundation/utils/Lists.h"

std::vector<PieceType> RackColors::OfCurrentLevel() {
  std::vector<PieceType> colors;
  for (const PieceWeight& weight : LevelManager::Instance()->CurrentLevel()->defaultPieceWeights)
    if (BoardUtils::IsBasicPiece(weight.pieceId))
      Game::Common::AddIfNotExists(colors, static_cast<PieceType>(weight.pieceId));
  return colors.empty() ? BoardUtils::GetBasicPieceTypes() : colors;
}

PieceType RackColors::PickRandom(const std::vector<PieceType>& colors) {
  // The list must not be empty; OfCurrentLevel ensures this by falling back to the basic colours.
  return colors[Engine::Random().Range(0, static_cast<int>(colors.size()))];
}
