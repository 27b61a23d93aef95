/*
 * Checks small helpers that turn one value into another: drags into directions, item ids and metas
 * into names, time spans into text, and reward lists into sums. Most tests walk through a table of
 * inputs and expected results, with the input printed on failure. Some helpers read static
 * settings or static save data, so those tests set the value before the call and put another one
 * in place at the end.
 */
#include "board/grid/LinkDirections.h"
#include "board/items/ItemUtils.h"
#include "board/items/NavigationMeta.h"
#include "board/items/ObstacleMeta.h"
#include "board/items/PieceMeta.h"
#include "board/items/ShieldMeta.h"
#include "board/level/LevelErrorPrefix.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/utils/Texts.h"
#include "player/BoosterUtils.h"
#include "player/GlobalSaveData.h"
#include "support/GameTest.h"

using namespace Game::Common::Utils;
using namespace std::chrono_literals;
using Game::EventSystem::ProgressiveEvent::EventRewardType;
using Game::MenuRewards::EventTypeAmount;
using testing::ElementsAre;

namespace {

class UtilsTest : public GameTest {};

TEST_F(UtilsTest, ADragHasOneOfEightDirections) {
  // A weight of 0 gives straight and diagonal directions equal shares of the circle, so the table
  // depends on the drag alone. The drag just below the negative x axis must still be Left,
  // although its angle jumps from 180 to nearly -180 degrees there. A zero drag counts as Right.
  RemoteConfigs::SmartLinkNonDiagonalAngleWeight = 0;
  for (const auto& [drag, direction] : std::vector<std::pair<Vec2, Direction>>{{{1, 0}, Direction::Right},
                                                                               {{1, 1}, Direction::RightTop},
                                                                               {{0, 1}, Direction::Top},
                                                                               {{-1, 1}, Direction::LeftTop},
                                                                               {{-1, 0}, Direction::Left},
                                                                               {{-1, -0.001f}, Direction::Left},
                                                                               {{-1, -1}, Direction::LeftDown},
                                                                               {{0, -1}, Direction::Down},
                                                                               {{1, -1}, Direction::RightDown},
                                                                               {{0, 0}, Direction::Right}})
    EXPECT_EQ(GetDirectionFromVector(drag, false), direction) << drag.x << " " << drag.y;

  RemoteConfigs::SmartLinkNonDiagonalAngleWeight = 20;  // 10 degrees
  // A drag at 30 degrees is nearer to the diagonal at 45 than to 0, but the weight of 10 degrees
  // is enough to make it Right. With true as the second argument the same drag is RightTop again.
  const Vec2 thirtyDegrees(std::sqrt(3.0f), 1);
  EXPECT_EQ(GetDirectionFromVector(thirtyDegrees, false), Direction::Right);
  EXPECT_EQ(GetDirectionFromVector(thirtyDegrees, true), Direction::RightTop);
  // The setting is static and outlives this test, so the 20 must not stay in it.
  RemoteConfigs::SmartLinkNonDiagonalAngleWeight = 15;
}

TEST_F(UtilsTest, ItemIdsGiveTheirCategoryAndName) {
  // The ids lie on both sides of each boundary. The round thousands belong to no category, so 1000
  // is not a piece while 1001 and 1999 are.
  for (const int id : {1000, 1001, 1999, 2000, 2001, 2999, 3000, 3001, 3999, 4000}) {
    EXPECT_EQ(IsItemIdPiece(id), id == 1001 || id == 1999) << id;
    EXPECT_EQ(IsItemIdShield(id), id == 2001 || id == 2999) << id;
    EXPECT_EQ(IsItemIdObstacle(id), id == 3001 || id == 3999) << id;
  }
  // Ids without a name give None, also when they are negative. 1000 is different: its name is the
  // number itself.
  for (const auto& [id, name] : std::map<int, std::string>{{0, "None"},
                                                           {1, "Random"},
                                                           {6, "RandomGroupE"},
                                                           {7, "None"},
                                                           {1000, "1000"},
                                                           {1025, "ObstacleSpawner"},
                                                           {2005, "Curtain"},
                                                           {3003, "SpawnedObstacle"},
                                                           {4001, "None"},
                                                           {5005, "BasicPiecesAll"},
                                                           {-1500, "None"}})
    EXPECT_EQ(GetItemNameFromItemId(id), name) << id;
}

TEST_F(UtilsTest, AnItemMetaMapsToItsClassName) {
  // For a GenericPieceMeta the class name depends on the piece type as well. The result is copied
  // into a string before the local meta goes away.
  const auto piece = [](PieceType type) {
    GenericPieceMeta meta;
    meta.pieceType = type;
    return std::string(GetTypeForItemMeta(&meta));
  };
  EXPECT_EQ(piece(PieceType::Green), "GenericPiece");
  EXPECT_EQ(piece(PieceType::Balloon), "BalloonPiece");
  EXPECT_EQ(piece(PieceType::BalloonBlue), "ColoredPiece");
  EXPECT_EQ(piece(PieceType::PaintBucketYellow), "PaintBucketPiece");
  // The other metas are told apart by their own type, so default objects are enough here.
  EXPECT_EQ(GetTypeForItemMeta(std::make_unique<StatuePieceMeta>().get()), "GenericPiece");
  EXPECT_EQ(GetTypeForItemMeta(std::make_unique<CollectionObstacleMeta>().get()), "TicketBoxObstacle");
  EXPECT_EQ(GetTypeForItemMeta(std::make_unique<DestroyableCollectionObstacleMeta>().get()),
            "DestroyableCollectionTarget");
  EXPECT_EQ(GetTypeForItemMeta(std::make_unique<ObstacleMeta>().get()), "Obstacle");
  EXPECT_EQ(GetTypeForItemMeta(std::make_unique<ShieldMeta>().get()), "GenericShield");
  // Null gives an empty name and logs an error, in which the place of the type name stays empty.
  // The list holds just this error, so the calls above logged none.
  EXPECT_EQ(GetTypeForItemMeta(nullptr), "");
  EXPECT_THAT(TakeErrors(), ElementsAre("Unmapped case for  in GetTypeForItemMeta method !"));
}

TEST_F(UtilsTest, GetTimeAsStringLimitsItsParts) {
  struct Case {
    std::chrono::seconds Span;
    int Parts;
    std::string Text;
  };
  // Parts limits how many units are written, from the largest down, and 0 means no limit. A unit
  // that is zero is skipped and does not count: 24h 3min 4s with two parts gives 1d 3m, not 1d 0h.
  // Spans below a day are written without spaces, and a span of zero gives an empty text.
  for (const Case& each : std::vector<Case>{{26h + 3min, 2, "1d 2h"},
                                            {24h + 3min + 4s, 2, "1d 3m"},
                                            {24h + 3min + 4s, 0, "1d 3m 4s"},
                                            {24h + 3min, 1, "1d"},
                                            {3h + 4min + 5s, 2, "3h4m"},
                                            {45s, 2, "45s"},
                                            {0s, 2, ""}})
    EXPECT_EQ(GetTimeAsString(each.Span, each.Parts), each.Text) << each.Span.count();
}

TEST_F(UtilsTest, ButtonsTooltipsDaysAndLogs) {
  EXPECT_EQ(GetButtonClickTypeFromButtonID("3"), ButtonClickType::LockedButtonClick);
  EXPECT_EQ(GetButtonClickTypeFromButtonID("4"), ButtonClickType::None);
  EXPECT_EQ(GetButtonClickTypeFromButtonID(""), ButtonClickType::None);
  EXPECT_EQ(GetLeftAndRightTooltipPositionInformations(-20, 10, 200), std::make_pair(75.0f, 115.0f));
  // A date before the zero point shows whether days are rounded down. Cutting -49 hours toward
  // zero would give day -2, while midnight at -72 hours is day -3, and the first check would fail.
  const DateTime midnight{std::chrono::days(-3)};
  EXPECT_TRUE(AreDateTimesOnSameDay(midnight, midnight + 23h));
  EXPECT_FALSE(AreDateTimesOnSameDay(midnight, midnight - 1s));
  EXPECT_EQ(GetLevelInfoForErrorLogging(), "[Error at Level , RemainingMoveCount : 0]");
}

TEST_F(UtilsTest, RewardsOfOneTypeAreSummed) {
  const std::vector<EventTypeAmount> gifts{
      {EventRewardType::Gold, 10}, {EventRewardType::Star, 1}, {EventRewardType::Gold, 5}};
  // The two gold entries add up to 15 and stay where gold first appeared, ahead of the star.
  EXPECT_THAT(MergeEventTypeAmounts(gifts),
              ElementsAre(EventTypeAmount{EventRewardType::Gold, 15}, EventTypeAmount{EventRewardType::Star, 1}));
}

TEST_F(UtilsTest, CostCheckContinuesOnlyWithEnoughGold) {
  // The lambdas capture nothing, so the counter is static. It is set to 0 separately because a
  // static keeps its value when the test is repeated in one process.
  static int paid;
  paid = 0;
  GlobalSaveData::_playerGold = 100;
  // A cost equal to the gold is enough, and one more is not. A null action with an affordable cost
  // must do no harm, so the counter ends at 1.
  CostCheckAndContinue(100, Action<>([] { ++paid; }));
  CostCheckAndContinue(101, Action<>([] { ++paid; }));
  CostCheckAndContinue(1, nullptr);
  EXPECT_EQ(paid, 1);
  GlobalSaveData::_playerGold = -1;
}

}  // namespace
