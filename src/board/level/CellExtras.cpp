#include "board/level/CellExtras.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/MetaManager.h"
#include "engine/data/Record.h"
#include "foundation/utils/Lists.h"

// The records that the metas of items can name as their level data.
#define LEVEL_DATA(Name) const Engine::RegisterKind<CellExtraBase, Name> Name##Kind(#Name)
namespace {
LEVEL_DATA(CageObstacleExtra);
LEVEL_DATA(RoadBlockObstacleExtra);
LEVEL_DATA(SoilObstacleExtraBase);
LEVEL_DATA(BottleHolderObstacleExtra);
LEVEL_DATA(TntBoxObstacleExtra);
LEVEL_DATA(LightPanelObstacleExtra);
}  // namespace

ENGINE_RECORD(std::shared_ptr<CellExtraBase>);
ENGINE_RECORD(CurtainShieldExtraBase);

int CageObstacleExtra::CellExtraMaxHealth() const {
  const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(itemType);
  return meta ? meta->maxHealth : 1;
}

Vec2Int RoadBlockObstacleExtra::GetDirectionMultiplier(Direction direction) {
  return Game::Common::Contains(BoardUtils::Directions4D, direction) ? BoardUtils::StepOf(direction) : Vec2Int();
}

float RoadBlockObstacleExtra::GetAngle() const {
  switch (direction) {
    case Direction::Left: return 180;
    case Direction::Top: return 90;
    case Direction::Down: return 270;
    default: return 0;
  }
}

bool LightPanelObstacleExtra::IsValidInput() const {
  int total = 0;
  for (const auto& [location, health] : LightPanelInfoDictionary) {
    if (health < 0 || health > MaxBulbHealth) return false;
    total += health;
  }
  return total > 0;
}
