/*
 * Registers the item records by name for the metas that refer to them, and derives values from
 * their fields, such as a cage's full health, an arm's angle or a bottle's tint. Registration
 * happens through constants in the unnamed namespace, so nothing here has to be called for it.
 */
#include "board/level/CellExtras.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/MetaManager.h"
#include "engine/data/Record.h"
#include "foundation/utils/Lists.h"

// The records that the metas of items can name as their level data.
#define LEVEL_DATA(Name) const Engine::RegisterKind<CellExtraBase, Name> Name##Kind(#Name)
namespace {
// The registered name is the type's own name, so renaming a record also changes the name that
// metas must use.
LEVEL_DATA(CageObstacleExtra);
LEVEL_DATA(RoadBlockObstacleExtra);
LEVEL_DATA(SoilObstacleExtraBase);
LEVEL_DATA(BottleHolderObstacleExtra);
LEVEL_DATA(TntBoxObstacleExtra);
LEVEL_DATA(LightPanelObstacleExtra);

Color TintOfPiece(int pieceId) {
  switch (static_cast<PieceType>(pieceId)) {
    case PieceType::Green: return {0, 1, 0};
    case PieceType::Yellow: return {1, 235.f / 255, 4.f / 255};
    case PieceType::Blue: return {0, 0, 1};
    case PieceType::Red: return {1, 0, 0};
    case PieceType::Purple: return {1, 0, 1};
    default: return {0, 0, 0};
  }
}
}  // namespace

ENGINE_RECORD(std::shared_ptr<CellExtraBase>);
ENGINE_RECORD(CurtainShieldExtraBase);

int CageObstacleExtra::CellExtraMaxHealth() const {
  const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(itemType);
  // An item without a meta counts as having a full health of 1.
  return meta ? meta->maxHealth : 1;
}

Vec2Int RoadBlockObstacleExtra::GetDirectionMultiplier(Direction direction) {
  return Game::Common::Contains(BoardUtils::Directions4D, direction) ? BoardUtils::StepOf(direction) : Vec2Int();
}

// Angles run counterclockwise from the right. Right shares the 0 of the default case with the
// diagonals.
float RoadBlockObstacleExtra::GetAngle() const {
  switch (direction) {
    case Direction::Left: return 180;
    case Direction::Top: return 90;
    case Direction::Down: return 270;
    default: return 0;
  }
}

Color BottleHolderObstacleExtra::ConvertToColor(BottleColor color) { return TintOfPiece(static_cast<int>(color)); }
Color TntBoxObstacleExtra::ConvertToColor(DynamiteColor color) { return TintOfPiece(static_cast<int>(color)); }

// One health out of range fails at once. Healths of 2 and 0 pass with a total of 2, while an empty
// map or a panel of zeros fails with a total of 0.
bool LightPanelObstacleExtra::IsValidInput() const {
  int total = 0;
  for (const auto& [location, health] : LightPanelInfoDictionary) {
    if (health < 0 || health > MaxBulbHealth) return false;
    total += health;
  }
  return total > 0;
}
