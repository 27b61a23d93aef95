#include "board/level/CellExtras.h"

#include "board/items/MetaManager.h"
#include "engine/data/Record.h"

ENGINE_RECORD(CageObstacleExtra);
ENGINE_RECORD(RoadBlockObstacleExtra);
ENGINE_RECORD(SoilObstacleExtraBase);
ENGINE_RECORD(BottleHolderObstacleExtra);
ENGINE_RECORD(TntBoxObstacleExtra);
ENGINE_RECORD(LightPanelObstacleExtra);
ENGINE_RECORD(CurtainShieldExtraBase);

int CageObstacleExtra::CellExtraMaxHealth() const {
  const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(itemType);
  return meta ? meta->maxHealth : 1;
}
