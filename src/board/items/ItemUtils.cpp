#include "board/items/ItemUtils.h"

#include <typeinfo>

#include "board/items/NavigationMeta.h"
#include "board/items/ObstacleMeta.h"
#include "board/items/PieceMeta.h"
#include "board/items/ShieldMeta.h"
#include "engine/data/EnumWords.h"
#include "foundation/Names.h"

namespace Game::Common::Utils {

bool TryGetSpawnerItemId(int itemId, int& spawnerId) {
  const bool isSpawned = itemId == static_cast<int>(ObstacleType::SpawnedObstacle);
  spawnerId = isSpawned ? static_cast<int>(PieceType::ObstacleSpawner) : 0;
  return isSpawned;
}

std::string GetItemNameFromItemId(int itemId) {
  switch (itemId / 1000) {
    case 0: return itemId >= 1 && itemId <= 6 ? Engine::EnumName(static_cast<PieceType>(itemId)) : "None";
    case 1: return Engine::EnumName(static_cast<PieceType>(itemId));
    case 2: return Engine::EnumName(static_cast<ShieldType>(itemId));
    case 3: return Engine::EnumName(static_cast<ObstacleType>(itemId));
    case 5: return Engine::EnumName(static_cast<CustomMissionType>(itemId));
    default: return "None";
  }
}

namespace {

template <class Meta>
bool Is(const ItemMeta& meta) {
  return dynamic_cast<const Meta*>(&meta) != nullptr;
}

std::string_view ClassOf(const PieceMeta& meta) {
  if (Is<ObstacleSpawnerPieceMeta>(meta)) return "ObstacleSpawnerPiece";
  if (Is<BubbleSpawnerMeta>(meta)) return "BubbleSpawnerPiece";
  if (Is<ExplosivePieceMeta>(meta)) return "ExplosivePiece";
  if (Is<LightBulbMeta>(meta)) return "LightBulbPiece";
  if (Is<ColoredLightBulbPieceMeta>(meta)) return "ColoredLightBulbPiece";
  if (meta.IsPaintBucket()) return "PaintBucketPiece";
  if (meta.IsBalloon()) return "BalloonPiece";
  if (meta.IsColoredPiece()) return "ColoredPiece";
  return "GenericPiece";
}

std::string_view ClassOf(const ObstacleMeta& meta) {
  if (Is<BoxObstacleMeta>(meta)) return "BoxObstacle";
  if (Is<DestroyableCollectionObstacleMeta>(meta)) return "DestroyableCollectionTarget";
  if (Is<CollectionObstacleMeta>(meta)) return "TicketBoxObstacle";
  if (Is<PropellerSpawnerObstacleMeta>(meta)) return "PropellerSpawnerObstacle";
  if (Is<RocketSpawnerObstacleMeta>(meta)) return "RocketSpawnerObstacle";
  if (Is<InvaderObstacleMeta>(meta)) return "InvaderObstacle";
  if (Is<CageObstacleMeta>(meta)) return "CageObstacle";
  if (Is<RoadBlockObstacleMeta>(meta)) return "RoadBlockObstacle";
  if (Is<BottleHolderObstacleMeta>(meta)) return "BottleHolderObstacle";
  if (Is<VaultObstacleMeta>(meta)) return "VaultObstacle";
  if (Is<CloudMakerObstacleMeta>(meta)) return "CloudMakerObstacle";
  if (Is<SoilObstacleMeta>(meta)) return "SoilObstacle";
  if (Is<TntBoxObstacleMeta>(meta)) return "TntBoxObstacle";
  if (Is<LightPanelObstacleMeta>(meta)) return "LightPanelObstacle";
  return "Obstacle";
}

}  // namespace

std::string_view GetTypeForItemMeta(const ItemMeta* itemMeta) {
  if (const auto* piece = dynamic_cast<const PieceMeta*>(itemMeta)) return ClassOf(*piece);
  if (const auto* obstacle = dynamic_cast<const ObstacleMeta*>(itemMeta)) return ClassOf(*obstacle);
  if (const auto* shield = dynamic_cast<const ShieldMeta*>(itemMeta))
    return shield->shieldType == ShieldType::Curtain ? "CurtainShield" : "GenericShield";
  if (dynamic_cast<const NavigationMeta*>(itemMeta)) return "NavigationItem";
  Log::Error("Unmapped case for {0} in GetTypeForItemMeta method !",
             itemMeta ? std::to_string(itemMeta->ItemId()) : "");
  return {};
}

}  // namespace Game::Common::Utils
