/*
 * Holds the static descriptions of obstacles as plain records. A meta answers ItemId with the
 * number of its obstacleType, and DefaultComponent names the component class that serves the
 * obstacle. Derived metas override that name, and some add the sprites, sounds or spot lists of
 * their kind; one that does not override it keeps the name of its parent. The describe macros list
 * the base and the fields, so that generic code can find them by name.
 */
#pragma once
#include "board/items/ItemMeta.h"
#include "foundation/records/SerializedDictionary.h"

// Describes one kind of obstacle.
struct ObstacleMeta : CellMeta {
  ObstacleType obstacleType = {};

  // The enum value itself is the id, so giving an enumerator another number changes the id of its
  // obstacle.
  int ItemId() const override { return static_cast<int>(obstacleType); }
  // Rules out None alone. A number cast to the enum passes even if no enumerator has that value.
  static bool IsValidType(ObstacleType type) { return type != ObstacleType::None; }
  bool ShouldStartWithIdleSpine() const override { return false; }
  virtual bool IsCollectionObstacle() const { return false; }
  // Asks for the type and not for the class. A plain ObstacleMeta of type RocketSpawner counts as
  // a spawner, while a RocketSpawnerObstacleMeta with another type does not.
  bool IsSpawner() const {
    return obstacleType == ObstacleType::PropellerSpawner || obstacleType == ObstacleType::RocketSpawner;
  }

  std::string_view DefaultComponent() const override { return "Obstacle"; }
  // The lists name the bases, then the public, protected and private members. A new field must be
  // added here too, or code that walks the description will not see it.
  BOOST_DESCRIBE_CLASS(ObstacleMeta, (CellMeta), (obstacleType), (), ())
};

// Describes the bottle holder.
struct BottleHolderObstacleMeta : ObstacleMeta {
  // The occupied spots for each number of bottles.
  std::vector<int> spotIndexes1Bottle, spotIndexes2Bottle, spotIndexes3Bottle, spotIndexes4Bottle, spotIndexes5Bottle,
      spotIndexes6Bottle;
  std::string_view DefaultComponent() const override { return "BottleHolderObstacle"; }
  BOOST_DESCRIBE_CLASS(BottleHolderObstacleMeta, (ObstacleMeta),
                       (spotIndexes1Bottle, spotIndexes2Bottle, spotIndexes3Bottle, spotIndexes4Bottle,
                        spotIndexes5Bottle, spotIndexes6Bottle),
                       (), ())
};

// Describes the TNT box. Its spots are numbered from 0.
struct TntBoxObstacleMeta : ObstacleMeta {
  // There is one list for each number of bottles from 1 to 8. An entry of 0 is the first spot and
  // not an empty one. A further number needs a new field and its name in the description below.
  std::vector<int> spotIndexes1Bottle, spotIndexes2Bottle, spotIndexes3Bottle, spotIndexes4Bottle, spotIndexes5Bottle,
      spotIndexes6Bottle, spotIndexes7Bottle, spotIndexes8Bottle;
  std::string_view DefaultComponent() const override { return "TntBoxObstacle"; }
  BOOST_DESCRIBE_CLASS(TntBoxObstacleMeta, (ObstacleMeta),
                       (spotIndexes1Bottle, spotIndexes2Bottle, spotIndexes3Bottle, spotIndexes4Bottle,
                        spotIndexes5Bottle, spotIndexes6Bottle, spotIndexes7Bottle, spotIndexes8Bottle),
                       (), ())
};

// Describes the light panel and its bulbs.
struct LightPanelObstacleMeta : ObstacleMeta {
  std::vector<Engine::Sprite> lightPieceSprites;  // by health, from 1 on
  AudioData health2AudioData, health1AudioData;
  std::string_view DefaultComponent() const override { return "LightPanelObstacle"; }
  BOOST_DESCRIBE_CLASS(LightPanelObstacleMeta, (ObstacleMeta), (lightPieceSprites, health2AudioData, health1AudioData),
                       (), ())
};

// Describes the road block and the sprites of its arm.
struct RoadBlockObstacleMeta : ObstacleMeta {
  Engine::Sprite retractableMidVisual, retractableTopVisual;
  std::string_view DefaultComponent() const override { return "RoadBlockObstacle"; }
  BOOST_DESCRIBE_CLASS(RoadBlockObstacleMeta, (ObstacleMeta), (retractableMidVisual, retractableTopVisual), (), ())
};
// The sprite for a quarter of a soil tile, chosen by its neighbours.
enum class SoilQuarterSpriteType { None, OpenCorner, EdgeConner, LeftRightSide, TopBottomSide, Mid };
// An enumerator that is missing from this list has no name for code that converts by description,
// so both lists must be changed together.
BOOST_DESCRIBE_ENUM(SoilQuarterSpriteType, None, OpenCorner, EdgeConner, LeftRightSide, TopBottomSide, Mid)

// A sprite of a soil tile and its rotation.
struct SoilCornerTypeSpriteInformation {
  Engine::Sprite sprite;
  // The rotation is kept with the sprite, so two entries can share one picture and differ only in
  // how it is turned.
  Vec3 localEulerAngles;
  BOOST_DESCRIBE_CLASS(SoilCornerTypeSpriteInformation, (), (sprite, localEulerAngles), (), ())
};
using SoilQuarterSpriteTypeDictionary = SerializedDictionary<SoilQuarterSpriteType, SoilCornerTypeSpriteInformation>;

// Describes soil and the sprites of the four quarters of a tile.
struct SoilObstacleMeta : ObstacleMeta {
  // Each quarter has its own dictionary over the same keys. LeftRightSide can therefore show
  // another sprite or angle at the top left than at the bottom right.
  SoilQuarterSpriteTypeDictionary topLeftSoilQuarterSpriteTypeDictionary, topRightSoilQuarterSpriteTypeDictionary,
      bottomLeftSoilQuarterSpriteTypeDictionary, bottomRightSoilQuarterSpriteTypeDictionary;
  std::string_view DefaultComponent() const override { return "SoilObstacle"; }
  BOOST_DESCRIBE_CLASS(SoilObstacleMeta, (ObstacleMeta),
                       (topLeftSoilQuarterSpriteTypeDictionary, topRightSoilQuarterSpriteTypeDictionary,
                        bottomLeftSoilQuarterSpriteTypeDictionary, bottomRightSoilQuarterSpriteTypeDictionary),
                       (), ())
};

// The following metas add no data. Their class selects the component that serves the obstacle.
struct CloudMakerObstacleMeta : ObstacleMeta {
  std::string_view DefaultComponent() const override { return "CloudMakerObstacle"; }
  BOOST_DESCRIBE_CLASS(CloudMakerObstacleMeta, (ObstacleMeta), (), (), ())
};
struct RocketSpawnerObstacleMeta : ObstacleMeta {
  // Overrides the false of ObstacleMeta. The propeller spawner keeps that false, although
  // IsSpawner treats both types alike.
  bool ShouldStartWithIdleSpine() const override { return true; }
  std::string_view DefaultComponent() const override { return "RocketSpawnerObstacle"; }
  BOOST_DESCRIBE_CLASS(RocketSpawnerObstacleMeta, (ObstacleMeta), (), (), ())
};
struct CollectionObstacleMeta : ObstacleMeta {
  bool IsCollectionObstacle() const override { return true; }
  // This name does not follow from the name of the meta, unlike BoxObstacle for BoxObstacleMeta,
  // so a renamed class must not change the string along with it.
  std::string_view DefaultComponent() const override { return "TicketBoxObstacle"; }
  BOOST_DESCRIBE_CLASS(CollectionObstacleMeta, (ObstacleMeta), (), (), ())
};
struct DestroyableCollectionObstacleMeta : CollectionObstacleMeta {
  // Replaces only the component. IsCollectionObstacle stays true by inheritance, so code that asks
  // for collection obstacles finds this kind as well.
  std::string_view DefaultComponent() const override { return "DestroyableCollectionTarget"; }
  BOOST_DESCRIBE_CLASS(DestroyableCollectionObstacleMeta, (CollectionObstacleMeta), (), (), ())
};
struct BoxObstacleMeta : ObstacleMeta {
  std::string_view DefaultComponent() const override { return "BoxObstacle"; }
  BOOST_DESCRIBE_CLASS(BoxObstacleMeta, (ObstacleMeta), (), (), ())
};
struct CageObstacleMeta : ObstacleMeta {
  std::string_view DefaultComponent() const override { return "CageObstacle"; }
  BOOST_DESCRIBE_CLASS(CageObstacleMeta, (ObstacleMeta), (), (), ())
};
struct InvaderObstacleMeta : ObstacleMeta {
  std::string_view DefaultComponent() const override { return "InvaderObstacle"; }
  BOOST_DESCRIBE_CLASS(InvaderObstacleMeta, (ObstacleMeta), (), (), ())
};
struct PropellerSpawnerObstacleMeta : ObstacleMeta {
  std::string_view DefaultComponent() const override { return "PropellerSpawnerObstacle"; }
  BOOST_DESCRIBE_CLASS(PropellerSpawnerObstacleMeta, (ObstacleMeta), (), (), ())
};
struct VaultObstacleMeta : ObstacleMeta {
  std::string_view DefaultComponent() const override { return "VaultObstacle"; }
  BOOST_DESCRIBE_CLASS(VaultObstacleMeta, (ObstacleMeta), (), (), ())
};
