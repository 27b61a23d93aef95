/*
 * Sets up small boards with a bottle holder, a TNT box or a light panel, hits chosen cells and
 * checks which parts broke, what the mission still wants and which cells stay filled. Rows are
 * written from the top down while y counts upwards, so the last string is row 0. The obstacles
 * here span 2x2 cells, and a hit on any covered cell reaches them. Play gives its hits one new
 * damage id and waits for the board to settle; Hit returns at once, which the blast test needs to
 * look at the turn while it runs.
 */
#include "ObstacleTest.h"
#include "board/obstacles/racks/BottleHolderObstacle.h"
#include "board/obstacles/racks/LightPanelObstacle.h"
#include "board/obstacles/racks/TntBoxController.h"
#include "board/obstacles/racks/TntBoxObstacle.h"
#include "board/pool/PoolManager.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class ObstacleRacksTest : public ObstacleTest {
 protected:
  template <class Part>
  static Results AreHit(const std::vector<Ref<Part>>& parts) {
    Results hits;
    for (const auto& part : parts) hits.push_back(part->IsHit);
    return hits;
  }
};

TEST_F(ObstacleRacksTest, ALinkBreaksBottlesOfItsColourAndOtherHitsTheFirstOne) {
  Start({"N N N N", R"(OBH@{"bottles":[1003,1004,1004]} N OBH@{"bottles":[1001,1001,1001,1001]} N)"}, "1_OBH");
  // The mission is written as 1_OBH but counts bottles: 3 in the left holder and 4 in the right.
  EXPECT_EQ(MissionCount(), 7);
  const auto& bottles = ItemAt<BottleHolderObstacle>(0, 0).Bottles();
  Play({{0, 0}}, DamageType::NearbyRed);
  EXPECT_EQ(AreHit(bottles), (Results{false, true, false}));
  Play({{1, 1}}, DamageType::NearbyRed);
  Play({{1, 1}}, DamageType::NearbyRed);
  EXPECT_EQ(AreHit(bottles), (Results{false, true, true}));
  // A bomb has no colour to match, so it takes the first bottle still whole, index 0. That is the
  // third and last one, hence the single true in Completions and a count of 7 - 3 = 4.
  Play({{1, 0}});
  EXPECT_EQ(Completions, (Results{false, false, false, true}));
  EXPECT_EQ(MissionCount(), 4);
  EXPECT_THAT(Rows(), ElementsAre("..XX", "..XX"));
}

TEST_F(ObstacleRacksTest, MissingAndOversizedRecordsAreRepairedAndNotKeptInThePool) {
  const struct {
    std::string Token;
    int Health;
    bool IsReported;
  } cases[] = {{R"(OBH@{"bottles":[1001,1001,1001,1001,1001,1001,1001]})", 6, true},
               {"OBH%2", 2, false},
               {R"(OT@{"dynamites":[1001,1001,1001,1001,1001,1001,1001,1001,1001]})", 8, true},
               {"OT%3", 3, false},
               {R"(OLP@{"LightPanelInfoDictionary":{"TopLeft":2,"3":1}})", 3, false},
               {R"(OLP@{"LightPanelInfoDictionary":{"TopLeft":3}}%2)", 2, true},
               {"OLP%5", 5, false}};
  // The order of the cases matters: OBH%2 comes right after a holder with six bottles and must
  // have 2, so nothing of the earlier record may survive reuse. The same holds for OT%3 after
  // eight dynamites.
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Token);
    Start({"N N", each.Token + " N"});
    EXPECT_EQ(TakeErrors().size(), each.IsReported ? 1u : 0u);
    EXPECT_EQ(HealthAt(0, 0), each.Health);
    for (int hit = 0; hit < each.Health; ++hit) Play({{0, 0}, {0, 1}, {1, 0}, {1, 1}});
    EXPECT_THAT(Rows(), ElementsAre("..", ".."));
    TakeErrors();  // the empty board cannot be shuffled
  }
}

TEST_F(ObstacleRacksTest, DynamitesStandOnTheirSpotsAndSwitchThatSpotsLight) {
  const struct {
    std::string Record;
    // Eight entries name the spots directly, with 0 for a free one. A shorter record is spread
    // out: three dynamites land on spots 0, 3 and 7.
    int BlueSpot;
  } cases[] = {{"[1004,0,0,0,0,1003,0,1001]", 5}, {"[1004,1003,1001]", 3}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Record);
    Start({"N N", "OT@{\"dynamites\":" + each.Record + "} N"}, "1_OT");
    const auto& box = ItemAt<TntBoxObstacle>(0, 0);
    const auto intactSpots = [&box] {
      std::vector<int> spots;
      for (int spot = 0; spot < 8; ++spot)
        if (box._nonDamagedLights[spot]->IsActive()) spots.push_back(spot);
      return spots;
    };
    EXPECT_EQ(MissionCount(), 3);
    EXPECT_EQ(box.Dynamites().size(), 8u);
    // No dynamite here is yellow, so this turn breaks nothing and all three lights stay on.
    Play({{0, 0}}, DamageType::NearbyYellow);
    EXPECT_THAT(intactSpots(), ElementsAre(0, each.BlueSpot, 7));
    Play({{0, 0}}, DamageType::NearbyBlue);
    EXPECT_THAT(intactSpots(), ElementsAre(0, 7));
    Play({{0, 0}});
    EXPECT_THAT(intactSpots(), ElementsAre(7));
    EXPECT_EQ(MissionCount(), 1);
  }
}

TEST_F(ObstacleRacksTest, TheLastDynamiteBlastsEveryOtherCellOnceWithinItsTurn) {
  Start({"N N N N OB G_SC%1", R"(OT@{"dynamites":[1001]} N OLB N OB OB)"});
  // The board has 6 x 2 = 12 cells, and the box's own four are left out.
  EXPECT_EQ(TntBoxController::GetBoardCellExplosionMetas({0, 0}).size(), 8u);
  int finishedTurns = 0;
  Signals::Get<OnTurnFinished>().AddListener(this, [&finishedTurns] { ++finishedTurns; });
  Hit({{1, 1}});
  EXPECT_EQ(Completions, Results{true});
  // The checks fall at 0.7, 0.8 and 1.02 s. The shield on (5,1) goes before 0.8 s, while (5,0) in
  // the same column is still unhurt at 1.02 s.
  World->Run(0.7);
  EXPECT_TRUE(At(5, 1).IsShielded());
  World->Run(0.1);
  EXPECT_FALSE(At(5, 1).IsShielded());
  World->Run(0.22);
  EXPECT_EQ(HealthAt(2, 0), 3);
  EXPECT_EQ(HealthAt(5, 0), 3) << "the wave has not come that far";
  EXPECT_EQ(finishedTurns, 0);
  ASSERT_TRUE(WaitUntilSettled());
  // Still 3, although this obstacle covers four of the eight blasted cells: it is damaged once,
  // not per cell.
  EXPECT_EQ(HealthAt(2, 0), 3);
  EXPECT_EQ(HealthAt(5, 0), 2);
  EXPECT_THAT(Rows(), ElementsAre("..XXX.", "..XXXX"));
  EXPECT_EQ(Exploded(ObstacleType::TntBox), 1);
  EXPECT_EQ(finishedTurns, 1);
}

TEST_F(ObstacleRacksTest, EachBulbOfALightPanelTakesADamageIdOnce) {
  Start({"N N", R"(OLP@{"LightPanelInfoDictionary":{"BottomLeft":2,"TopLeft":0,"BottomRight":1,"TopRight":2}} N)"});
  const auto& panel = ItemAt<LightPanelObstacle>(0, 0);
  // The bulbs hold 2 + 0 + 1 + 2 = 5. The repeated hit on (0,0) shares its damage id and counts
  // once, (0,1) has nothing to lose and (1,0) goes out, which leaves 3.
  Play({{0, 0}, {0, 0}, {0, 1}, {1, 0}});
  EXPECT_EQ(panel.CurrentHealth, 3);
  EXPECT_EQ(panel.BulbAt({0, 0})->CurrentHealth, 1);
  EXPECT_EQ(panel.GetPropellerPriorityPoint(1, 0), 0);
  EXPECT_EQ(panel.GetPropellerPriorityPoint(1, 1), 10);
  Play({{0, 0}, {1, 1}});
  EXPECT_EQ(Exploded(ObstacleType::LightPanel), 0);
  Play({{1, 1}});
  EXPECT_EQ(Exploded(ObstacleType::LightPanel), 1);
  EXPECT_THAT(Rows(), ElementsAre("..", ".."));
  EXPECT_GE(PoolManager::IdleCount("LightPanelLightPiece"), 4);
}

}  // namespace
