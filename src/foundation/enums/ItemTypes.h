/*
 * Gives the things in a level fixed numbers and makes their names readable at run time through
 * Boost.Describe. Apart from the random entries 1 to 6, pieces are numbered from 1001, shields
 * from 2001, obstacles from 3001, combinations from 4005 and mission groups from 5001, so a
 * nonzero number belongs to at most one of these enums. A new member needs an entry both in its
 * enum and in the description below it.
 */
#pragma once
#include "engine/base/Describe.h"

namespace Game::Enum {

// The numbers of items are stored in levels, saves and analytics.
enum class PieceType {
  None = 0,
  Random = 1,
  // IsRandomGroup tests the range from RandomGroupA to RandomGroupE, so these five must stay
  // consecutive, with no other member among them.
  RandomGroupA = 2,
  RandomGroupB = 3,
  RandomGroupC = 4,
  RandomGroupD = 5,
  RandomGroupE = 6,
  Green = 1001,
  Yellow = 1002,
  Blue = 1003,
  Red = 1004,
  Purple = 1005,
  Propeller = 1006,
  RocketVertical = 1007,
  RocketHorizontal = 1008,
  Bomb = 1009,
  // The color blasters follow the color order of the basic pieces, nine higher: Blue is 1003 and
  // ColorBlasterBlue is 1012.
  ColorBlasterGreen = 1010,
  ColorBlasterYellow = 1011,
  ColorBlasterBlue = 1012,
  ColorBlasterRed = 1013,
  ColorBlasterPurple = 1014,
  Bird = 1015,
  LargeBird = 1016,
  Balloon = 1017,
  Vase = 1018,
  // The order is now red, green, blue, purple, yellow, so no single offset leads from a basic
  // piece to its balloon: it is 19 from Green to BalloonGreen, but 21 from Yellow to
  // BalloonYellow.
  BalloonRed = 1019,
  BalloonGreen = 1020,
  BalloonBlue = 1021,
  BalloonPurple = 1022,
  BalloonYellow = 1023,
  BubbleSpawnerPiece = 1024,
  // ToStringFast returns ObstacleSpawnerPieceBox for this member instead of its own name.
  ObstacleSpawner = 1025,
  StatuePiece = 1026,
  ExplosivePiece = 1027,
  LightBulb = 1028,
  // The number 1029 has no member, so a loop that counts through the values would meet a gap.
  PaintBucketRed = 1030,
  PaintBucketGreen = 1031,
  PaintBucketBlue = 1032,
  PaintBucketPurple = 1033,
  PaintBucketYellow = 1034,
  CoinPiece = 1035,
  ColorBlasterCoin = 1036,
  RainbowBlaster = 1037,
  LightBulbRed = 1038,
  LightBulbGreen = 1039,
  LightBulbBlue = 1040,
  LightBulbPurple = 1041,
  LightBulbYellow = 1042,
  CoinPieceUnlinkable = 1043,
  Cupcake = 1044
};
BOOST_DESCRIBE_ENUM(PieceType, None, Random, RandomGroupA, RandomGroupB, RandomGroupC, RandomGroupD, RandomGroupE,
                    Green, Yellow, Blue, Red, Purple, Propeller, RocketVertical, RocketHorizontal, Bomb,
                    ColorBlasterGreen, ColorBlasterYellow, ColorBlasterBlue, ColorBlasterRed, ColorBlasterPurple, Bird,
                    LargeBird, Balloon, Vase, BalloonRed, BalloonGreen, BalloonBlue, BalloonPurple, BalloonYellow,
                    BubbleSpawnerPiece, ObstacleSpawner, StatuePiece, ExplosivePiece, LightBulb, PaintBucketRed,
                    PaintBucketGreen, PaintBucketBlue, PaintBucketPurple, PaintBucketYellow, CoinPiece,
                    ColorBlasterCoin, RainbowBlaster, LightBulbRed, LightBulbGreen, LightBulbBlue, LightBulbPurple,
                    LightBulbYellow, CoinPieceUnlinkable, Cupcake)

enum class ShieldType { None = 0, Bubble = 2001, Cloud = 2002, Grass = 2003, LargeCloud = 2004, Curtain = 2005 };
BOOST_DESCRIBE_ENUM(ShieldType, None, Bubble, Cloud, Grass, LargeCloud, Curtain)

enum class ObstacleType {
  None = 0,
  Box = 3001,
  LargeBox = 3002,
  SpawnedObstacle = 3003,
  TicketBox = 3004,
  PropellerSpawner = 3005,
  RocketSpawner = 3006,
  Invader = 3007,
  // The colored boxes use the color order of the balloons, not that of the basic pieces.
  ColoredBoxRed = 3008,
  ColoredBoxGreen = 3009,
  ColoredBoxBlue = 3010,
  ColoredBoxPurple = 3011,
  ColoredBoxYellow = 3012,
  Cage = 3013,
  StatueObstacle = 3014,
  RoadBlock = 3015,
  BottleHolder = 3016,
  Vault = 3017,
  CloudMaker = 3018,
  Soil = 3019,
  TntBox = 3020,
  DestroyableCollectionTarget = 3021,
  LightPanel = 3022
};
BOOST_DESCRIBE_ENUM(ObstacleType, None, Box, LargeBox, SpawnedObstacle, TicketBox, PropellerSpawner, RocketSpawner,
                    Invader, ColoredBoxRed, ColoredBoxGreen, ColoredBoxBlue, ColoredBoxPurple, ColoredBoxYellow, Cage,
                    StatueObstacle, RoadBlock, BottleHolder, Vault, CloudMaker, Soil, TntBox,
                    DestroyableCollectionTarget, LightPanel)

enum class CustomMissionType {
  // There is no None here, so a zero value is not a member.
  ColoredBoxAll = 5001,
  ColoredBalloonAll = 5002,
  ColoredLightBulbAll = 5003,
  ColoredPaintBucketAll = 5004,
  BasicPiecesAll = 5005
};
BOOST_DESCRIBE_ENUM(CustomMissionType, ColoredBoxAll, ColoredBalloonAll, ColoredLightBulbAll, ColoredPaintBucketAll,
                    BasicPiecesAll)

}  // namespace Game::Enum

namespace Game::SpecialPiece {

enum class SpecialComboPieceType {
  PropellerWithPropeller = 4005,
  PropellerWithBomb = 4006,
  // Horizontal comes before vertical here, the reverse of RocketVertical and RocketHorizontal in
  // PieceType, so converting by an offset would swap the two.
  PropellerWithHorizontalRocket = 4007,
  PropellerWithVerticalRocket = 4008,
  PropellerWithColorBlaster = 4009,
  RocketWithRocket = 4010,
  RocketWithBomb = 4011,
  RocketWithColorBlaster = 4012,
  BombWithBomb = 4013,
  BombWithColorBlaster = 4014,
  ColorBlasterWithColorBlaster = 4015,
  RainbowBlasterWithNonSpecialPiece = 4016
};
BOOST_DESCRIBE_ENUM(SpecialComboPieceType, PropellerWithPropeller, PropellerWithBomb, PropellerWithHorizontalRocket,
                    PropellerWithVerticalRocket, PropellerWithColorBlaster, RocketWithRocket, RocketWithBomb,
                    RocketWithColorBlaster, BombWithBomb, BombWithColorBlaster, ColorBlasterWithColorBlaster,
                    RainbowBlasterWithNonSpecialPiece)

}  // namespace Game::SpecialPiece
