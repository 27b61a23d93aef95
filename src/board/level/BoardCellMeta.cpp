/*
 * Answers whether a cell holds the exit of a teleport, and prints a cell's main fields as text.
 */
#include "board/level/BoardCellMeta.h"

#include "board/items/MetaManager.h"

bool BoardCellMeta::HasOutPointNavigationItem() const {
  const int id = navigationId.value_or(0);
  // An empty id, 0 and -1 all mean that there is no teleport. An id without a meta gives false as
  // well.
  if (id == 0 || id == -1) return false;
  const Shared<NavigationMeta> meta = MetaManager::TryGetNavigationMeta(id);
  return meta && !meta->isNavigationInPoint;
}

std::string BoardCellMeta::ToString() const {
  // An empty value prints as nothing, which keeps it apart from a 0.
  const auto text = [](const std::optional<int>& value) { return value ? Engine::ToText(*value) : std::string(); };
  std::string shields;
  for (const ShieldInfo& shield : shieldInfos)
    shields += Format("{}{} ({})", shields.empty() ? "" : ", ", static_cast<int>(shield.shieldType), shield.health);
  return Format(" Location : ({}, {})\n", location.x, location.y) + Format(" IsActive : {}\n", isActive) +
         Format(" Health : {}\n", text(health)) + Format(" shieldInfos : {}\n", shields) +
         Format(" PlaceId : {}\n", text(pieceId)) + Format(" ObstacleId : {}\n", text(obstacleId)) +
         Format(" NavigationId : {}\n", text(navigationId)) +
         Format(" navigationPairId : {}\n", text(navigationPairId));
}
