#pragma once
#include <vector>

#include "board/grid/LinkRules.h"

// Colour rules shared by the bottle holder and the TNT box.
namespace RackColors {

// The distinct basic colours among the default weights of the current level; all five when it has none.
std::vector<PieceType> OfCurrentLevel();
PieceType PickRandom(const std::vector<PieceType>& colors);

// The first intact part that the hit can take: one of the link's colour for nearby damage, otherwise any.
template <class Part>
Part* FindPartToHit(const std::vector<Ref<Part>>& parts, DamageType damageType) {
  const PieceType color = BoardUtils::GetNearbyPieceTypeFromDamageType(damageType);
  for (const auto& part : parts)
    if (!part->IsHit && (color == PieceType::None || part->pieceType == color)) return part.Get();
  return nullptr;
}

// Cuts a record that lists more parts than there are spots, with an error line.
template <class PartColor>
void CutToSpots(std::vector<PartColor>& colors, std::size_t spotCount, Vec2Int location) {
  if (colors.size() <= spotCount) return;
  Log::Error("The obstacle at ({}, {}) has room for {} of its {} parts", location.x, location.y, spotCount,
             colors.size());
  colors.resize(spotCount);
}

// The record of an obstacle that the level gave none: one part of a random colour per point of health.
template <class PartColor>
std::vector<PartColor> MakeRecord(int health, std::size_t spotCount) {
  const std::vector<PieceType> levelColors = OfCurrentLevel();
  std::vector<PartColor> colors(std::clamp<std::size_t>(std::max(health, 1), 1, spotCount));
  for (PartColor& color : colors) color = static_cast<PartColor>(PickRandom(levelColors));
  return colors;
}

}  // namespace RackColors
