#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/OrderedMap.h"
#include "engine/data/RecordDescription.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/ItemTypes.h"

// Level data of one item beyond its kind and health. In the level text it follows an "@".
struct CellExtraBase {
  virtual ~CellExtraBase() = default;
  BOOST_DESCRIBE_CLASS(CellExtraBase, (), (), (), ())
};

// The item in a cage and its health.
struct CageObstacleExtra : CellExtraBase {
  static constexpr Engine::Note Notes[] = {{"itemType", "pieceType"}, {"CellExtraHealth", "ceH"}};

  int itemType = 0;  // the caged item
  int CellExtraHealth = 0;

  static bool IsValidType(int type) { return type != 0; }
  int CellExtraMaxHealth() const;
  bool ShouldSerializeCellExtraHealth() const { return CellExtraHealth != CellExtraMaxHealth(); }
  void OnItemTypeChanged() { CellExtraHealth = CellExtraMaxHealth(); }

  BOOST_DESCRIBE_CLASS(CageObstacleExtra, (), (itemType, CellExtraHealth), (), ())
};

// The length and direction of the arm of a road block.
struct RoadBlockObstacleExtra : CellExtraBase {
  int length = 0;
  Game::Enum::Direction direction = {};

  static Vec2Int GetDirectionMultiplier(Game::Enum::Direction direction);  // zero for a diagonal
  float GetAngle() const;                                                  // of the arm, in degrees

  BOOST_DESCRIBE_CLASS(RoadBlockObstacleExtra, (), (length, direction), (), ())
};

// The group that a soil tile belongs to.
struct SoilObstacleExtraBase : CellExtraBase {
  int soilGroupId = 0;

  BOOST_DESCRIBE_CLASS(SoilObstacleExtraBase, (), (soilGroupId), (), ())
};

enum class BottleColor { Green = 1001, Yellow = 1002, Blue = 1003, Red = 1004, Purple = 1005 };
BOOST_DESCRIBE_ENUM(BottleColor, Green, Yellow, Blue, Red, Purple)

// The colours of the bottles in a bottle holder.
struct BottleHolderObstacleExtra : CellExtraBase {
  static constexpr std::size_t SpotCount = 6;

  std::vector<BottleColor> bottles;

  static Color ConvertToColor(BottleColor color);  // the tint in a level editor
  void InitializeForEditor() { bottles.insert(bottles.end(), SpotCount, BottleColor::Red); }

  BOOST_DESCRIBE_CLASS(BottleHolderObstacleExtra, (), (bottles), (), ())
};

enum class DynamiteColor { None = 0, Green = 1001, Yellow = 1002, Blue = 1003, Red = 1004, Purple = 1005 };
BOOST_DESCRIBE_ENUM(DynamiteColor, None, Green, Yellow, Blue, Red, Purple)

// The colours of the dynamites in a TNT box.
struct TntBoxObstacleExtra : CellExtraBase {
  std::vector<DynamiteColor> dynamites;

  static Color ConvertToColor(DynamiteColor color);

  BOOST_DESCRIBE_CLASS(TntBoxObstacleExtra, (), (dynamites), (), ())
};

BOOST_DEFINE_ENUM_CLASS(LightPanelLightPieceLocation, BottomLeft, TopLeft, BottomRight, TopRight)

// The healths of the four bulbs of a light panel.
struct LightPanelObstacleExtra : CellExtraBase {
  static constexpr int MaxBulbHealth = 2;

  Engine::OrderedMap<LightPanelLightPieceLocation, int> LightPanelInfoDictionary;  // healths

  bool IsValidInput() const;  // every health is in range, and at least one is above 0

  BOOST_DESCRIBE_CLASS(LightPanelObstacleExtra, (), (LightPanelInfoDictionary), (), ())
};

// Level data of one shield beyond its kind and health.
struct ShieldExtraBase {
  virtual ~ShieldExtraBase() = default;
  virtual Game::Enum::ShieldType ShieldType() const = 0;
};

// The size of a curtain and the pieces that open it.
struct CurtainShieldExtraBase : ShieldExtraBase {
  int width = 4, height = 2;
  int missionTargetId = static_cast<int>(Game::Enum::PieceType::Red);  // the kind of piece that it collects
  int missionTargetCount = 20;
  int missionTargetPriority = 0;

  Game::Enum::ShieldType ShieldType() const override { return Game::Enum::ShieldType::Curtain; }

  BOOST_DESCRIBE_CLASS(CurtainShieldExtraBase, (),
                       (width, height, missionTargetId, missionTargetCount, missionTargetPriority), (), ())
};
