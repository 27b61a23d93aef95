/*
 * Answers questions about an item from its id or meta: its spawner, its name and its component
 * class.
 */
#include "board/items/ItemUtils.h"

#include "board/items/ItemMeta.h"
#include "engine/data/EnumWords.h"
#include "foundation/Names.h"

namespace Game::Common::Utils {

bool TryGetSpawnerItemId(int itemId, int& spawnerId) {
  const bool isSpawned = itemId == static_cast<int>(ObstacleType::SpawnedObstacle);
  spawnerId = isSpawned ? static_cast<int>(PieceType::ObstacleSpawner) : 0;
  return isSpawned;
}

std::string GetItemNameFromItemId(int itemId) {
  // The thousands pick the enum: 3005 / 1000 = 3 is an obstacle. The range check in group 0 also
  // turns away negatives such as -5, which divides to 0.
  switch (itemId / 1000) {
    case 0: return itemId >= 1 && itemId <= 6 ? Engine::EnumName(static_cast<PieceType>(itemId)) : "None";
    case 1: return Engine::EnumName(static_cast<PieceType>(itemId));
    case 2: return Engine::EnumName(static_cast<ShieldType>(itemId));
    case 3: return Engine::EnumName(static_cast<ObstacleType>(itemId));
    case 5: return Engine::EnumName(static_cast<CustomMissionType>(itemId));
    default: return "None";
  }
}

// The view may point into the meta's own string, so it must not outlive the meta.
std::string_view GetTypeForItemMeta(const ItemMeta* itemMeta) {
  const std::string_view component = itemMeta ? itemMeta->Component() : std::string_view();
  if (component.empty())
    Log::Error("Unmapped case for {0} in GetTypeForItemMeta method !",
               itemMeta ? std::to_string(itemMeta->ItemId()) : "");
  return component;
}

}  // namespace Game::Common::Utils
