#include "board/pool/PoolDataContainer.h"

#include "board/items/ItemUtils.h"
#include "board/items/ObstacleMeta.h"

using Game::Common::Utils::GetTypeForItemMeta;

PoolDataContainer::PoolDataContainer() {
  for (const char* type : {"ObstacleSpawnerPiece",
                           "BubbleSpawnerPiece",
                           "ExplosivePiece",
                           "StatuePiece",
                           "PaintBucketPiece",
                           "BoxObstacle",
                           "TicketBoxObstacle",
                           "PropellerSpawnerObstacle",
                           "RocketSpawnerObstacle",
                           "CageObstacle",
                           "GenericShield",
                           "CurtainShield",
                           "NavigationItem",
                           "InvaderObstacle",
                           "RoadBlockObstacle",
                           "LightBulbPiece",
                           "ColoredLightBulbPiece",
                           "BottleHolderObstacle",
                           "BottleHolderBottle",
                           "BalloonPiece",
                           "ColoredPiece",
                           "VaultObstacle",
                           "CloudMakerObstacle",
                           "SoilObstacle",
                           "TntBoxObstacle",
                           "TntBoxDynamite",
                           "DestroyableCollectionTarget",
                           "LightPanelObstacle",
                           "LightPanelLightPiece"})
    _types.emplace(type, {});
  for (const SpineAnimationType type :
       {SpineAnimationType::TicketBox, SpineAnimationType::Cage, SpineAnimationType::Bubble,
        SpineAnimationType::BubbleSpawner, SpineAnimationType::PaintBucket, SpineAnimationType::ExplosivePiece,
        SpineAnimationType::Balloon, SpineAnimationType::LightBulb, SpineAnimationType::PieOven})
    _spines.emplace(type, {});
}

bool PoolDataContainer::DoesItemMetaExistInTypePoolList(const ItemMeta& itemMeta) const {
  return _types.contains(std::string(GetTypeForItemMeta(&itemMeta)));
}

void PoolDataContainer::SetCount(std::string_view type, int count) {
  if (const auto found = _types.find(std::string(type)); found != _types.end())
    found->second.initialGenerationCount = std::min(count, MaxInitialGenerationCountCap);
}

void PoolDataContainer::UpdatePoolData(const MetaCounts& metaTypeCountDictionary,
                                       const SpineCounts& spineTypeCountDictionary) {
  for (const auto& [meta, count] : metaTypeCountDictionary) {
    SetCount(GetTypeForItemMeta(meta.get()), count);
    if (dynamic_cast<const BottleHolderObstacleMeta*>(meta.get())) SetCount("BottleHolderBottle", 6 * count);
    if (dynamic_cast<const TntBoxObstacleMeta*>(meta.get())) SetCount("TntBoxDynamite", 8 * count);
    if (dynamic_cast<const LightPanelObstacleMeta*>(meta.get())) SetCount("LightPanelLightPiece", 4 * count);
  }
  for (const auto& [type, count] : spineTypeCountDictionary)
    if (const auto found = _spines.find(type); found != _spines.end())
      found->second.initialGenerationCount = std::min(count, MaxInitialGenerationCountCap);
}
