#pragma once
#include <memory>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/OrderedMap.h"
#include "engine/data/RecordDescription.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/ItemTypes.h"

// What a level says of one item beyond its kind and its health. In the level text it stands behind an "@".
struct CellExtraBase {
  virtual ~CellExtraBase() = default;
};

struct CageObstacleExtra : CellExtraBase {
  static constexpr Engine::Note Notes[] = {{"itemType", "pieceType"}, {"cellExtraHealth", "ceH"}};

  int itemType = 0;  // what is in the cage
  int cellExtraHealth = 0;

  int CellExtraMaxHealth() const;

  BOOST_DESCRIBE_CLASS(CageObstacleExtra, (), (itemType, cellExtraHealth), (), ())
};

struct RoadBlockObstacleExtra : CellExtraBase {
  int length = 0;
  Game::Enum::Direction direction = {};

  BOOST_DESCRIBE_CLASS(RoadBlockObstacleExtra, (), (length, direction), (), ())
};

struct SoilObstacleExtraBase : CellExtraBase {
  int soilGroupId = 0;

  BOOST_DESCRIBE_CLASS(SoilObstacleExtraBase, (), (soilGroupId), (), ())
};

enum class BottleColor { Green = 1001, Yellow = 1002, Blue = 1003, Red = 1004, Purple = 1005 };
BOOST_DESCRIBE_ENUM(BottleColor, Green, Yellow, Blue, Red, Purple)

struct BottleHolderObstacleExtra : CellExtraBase {
  std::vector<BottleColor> bottles;

  BOOST_DESCRIBE_CLASS(BottleHolderObstacleExtra, (), (bottles), (), ())
};

enum class DynamiteColor { None = 0, Green = 1001, Yellow = 1002, Blue = 1003, Red = 1004, Purple = 1005 };
BOOST_DESCRIBE_ENUM(DynamiteColor, None, Green, Yellow, Blue, Red, Purple)

struct TntBoxObstacleExtra : CellExtraBase {
  std::vector<DynamiteColor> dynamites;

  BOOST_DESCRIBE_CLASS(TntBoxObstacleExtra, (), (dynamites), (), ())
};

BOOST_DEFINE_ENUM_CLASS(LightPanelLightPieceLocation, BottomLeft, TopLeft, BottomRight, TopRight)

struct LightPanelObstacleExtra : CellExtraBase {
  Engine::OrderedMap<LightPanelLightPieceLocation, int> LightPanelInfoDictionary;  // healths

  BOOST_DESCRIBE_CLASS(LightPanelObstacleExtra, (), (LightPanelInfoDictionary), (), ())
};

// The same for a shield.
struct ShieldExtraBase {
  virtual ~ShieldExtraBase() = default;
  virtual Game::Enum::ShieldType ShieldType() const = 0;
};

struct CurtainShieldExtraBase : ShieldExtraBase {
  int width = 4, height = 2;
  int missionTargetId = 1004;  // the pieces that it waits for
  int missionTargetCount = 20;
  int missionTargetPriority = 0;

  Game::Enum::ShieldType ShieldType() const override { return Game::Enum::ShieldType::Curtain; }

  BOOST_DESCRIBE_CLASS(CurtainShieldExtraBase, (),
                       (width, height, missionTargetId, missionTargetCount, missionTargetPriority), (), ())
};
