/*
 * Plays short turns on boards written in level codes and checks boxes, ticket boxes, ovens, cages,
 * vaults, cloud makers, road blocks, soil and shields. Start builds a fresh board, Hit starts a
 * turn and returns, and Play also waits for it to settle; tests that look inside an animation use
 * Hit and advance the world by hand. All hits of one call share a damage id, on which many of the
 * expected health values rest. Completions gathers one result per hit and is not cleared by Start,
 * while the counts behind Exploded are.
 */
#include "ObstacleTest.h"

#include "board/effects/flights/MissionElementInGameAnimController.h"
#include "board/items/MetaManager.h"
#include "board/items/Shield.h"
#include "board/obstacles/CageObstacle.h"
#include "board/obstacles/VaultObstacle.h"
#include "board/obstacles/collection/DestroyableCollectionTargetsController.h"
#include "board/obstacles/collection/TicketBoxObstacle.h"
#include "board/obstacles/soil/SoilGroupController.h"
#include "board/obstacles/soil/SoilObstacle.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::string RoadBlock(int length, Direction direction) {
  return "ORB@{\"length\":" + std::to_string(length) + ",\"direction\":" + std::to_string(static_cast<int>(direction)) +
         "}";
}

// The text in more goes inside the braces, so it has to begin with a comma: Cage(3001,
// ",\"ceH\":2") gives OCa@{"pieceType":3001,"ceH":2}%1. The cage itself has one health, so one hit
// opens it.
std::string Cage(int itemId, const std::string& more = "") {
  return "OCa@{\"pieceType\":" + std::to_string(itemId) + more + "}%1";
}

const std::string Soil1 = R"(OSo@{"soilGroupId":1})", Soil2 = R"(OSo@{"soilGroupId":2})";

// Reads a static counter keyed by the item id, which for obstacles is the value of the enum.
int FlightsOf(ObstacleType type) {
  return MissionElementInGameAnimController::MissionItemIdToActiveCountDict[static_cast<int>(type)];
}

TEST_F(ObstacleTest, ABoxTakesEachDamageIdOnceAndCountsWhenDestroyed) {
  Start({"N N OCBR", "OLB%2 N OCBR"}, "1_OLB,1_C");
  // Both cells belong to the same 2x2 box, so the shared damage id takes one health, 2 to 1.
  Play({{0, 0}, {1, 1}});
  EXPECT_EQ(HealthAt(0, 0), 1);
  // The damage of another colour leaves this box at 2, while the matching red takes the upper one
  // to 1.
  Play({{2, 0}}, DamageType::NearbyBlue);
  Play({{2, 1}}, DamageType::NearbyRed);
  EXPECT_EQ(HealthAt(2, 0), 2);
  EXPECT_EQ(HealthAt(2, 1), 1);
  Play({{1, 0}});
  EXPECT_EQ(Completions, (Results{false, false, false, false, true}));
  EXPECT_EQ(MissionCount(), 0);
  EXPECT_THAT(Rows(), ElementsAre("..X", "..X"));
}

TEST_F(ObstacleTest, ATicketBoxGivesATicketPerHitAndClosesWhenItsMissionIsDone) {
  // The second mission stays open, so the level does not end with the last ticket and a third turn
  // can be played.
  Start({"OH OH"}, "2_OH,1_C");
  Play({{0, 0}});
  EXPECT_EQ(MissionCount(), 1);
  EXPECT_FALSE(At(0, 0).Cell->CanPlayNotLinkableAnimation());
  int mostFlights = 0;
  // Steps through 1.5 s frame by frame to catch the highest number of tickets in the air; a single
  // check at the end could miss a flight that has already landed.
  for (int frame = 0; frame < 90; ++frame) {
    World->Step(1 / 60.0f);
    mostFlights = std::max(mostFlights, FlightsOf(ObstacleType::TicketBox));
  }
  EXPECT_EQ(mostFlights, 1);
  EXPECT_TRUE(At(0, 0).Cell->CanPlayNotLinkableAnimation());

  Play({{0, 0}});
  Play({{1, 0}});
  World->Run(0.2);
  // The first two hits gave the two tickets and finished the mission. That closed both boxes, so
  // the hit on the second one reports false.
  EXPECT_EQ(Completions, (Results{true, true, false}));
  EXPECT_EQ(Exploded(ObstacleType::TicketBox), 2);
  for (const int x : {0, 1}) EXPECT_TRUE(ItemAt<TicketBoxObstacle>(x, 0).IsDisabled());
}

TEST_F(ObstacleTest, OvensLeaveWhenTheirMissionIsDoneAndTheLastPieStillFlies) {
  Start({"G Y", "ODCT ODCT"}, "2_ODCT,1_C");
  Play({{0, 0}});
  // Lets the first flight end, so that the one awaited below must come from the second hit.
  World->Run(3);
  // The first hit does not lower this count. It drops from 2 to 0 when the mission for two is met
  // and both obstacles leave together.
  EXPECT_EQ(DestroyableCollectionTargetsController::RemainingCollectionTargetCount, 2);
  Hit({{1, 0}});
  EXPECT_TRUE(World->RunUntil([] { return FlightsOf(ObstacleType::DestroyableCollectionTarget) == 1; }, 1));
  ASSERT_TRUE(WaitUntilSettled());
  EXPECT_EQ(Exploded(ObstacleType::DestroyableCollectionTarget), 2);
  EXPECT_EQ(DestroyableCollectionTargetsController::RemainingCollectionTargetCount, 0);
  // The pieces of the upper row have fallen into the freed cells.
  EXPECT_TRUE(At(0, 0).IsPiece() && At(1, 0).IsPiece());
}

TEST_F(ObstacleTest, ACageReleasesItsItemUnharmed) {
  const struct {
    std::string Token;
    // What the cell holds once the cage is open; 0 and 0 mean that nothing came out. Without ceH
    // the item has its usual health, such as 3 for 3001, and with ceH it has the given one.
    int Id, Health;
  } cases[] = {{Cage(1009), 1009, 1}, {Cage(3001), 3001, 3}, {Cage(3001, ",\"ceH\":2"), 3001, 2},
               {Cage(1028), 1028, 2}, {Cage(3019), 3019, 3}, {Cage(3013), 3013, 2},
               {Cage(1029), 0, 0},    {Cage(2001), 0, 0},    {"OCa%1", 0, 0}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Token);
    Start({each.Token + " RH"});
    // The cell is hit twice with one damage id. The second hit must not reach the released item,
    // whose health is checked below.
    Play({{0, 0}, {0, 0}});
    EXPECT_EQ(IdAt(0, 0), each.Id);
    EXPECT_EQ(HealthAt(0, 0), each.Health);
    EXPECT_EQ(Exploded(ObstacleType::Cage), 1);
  }
}

TEST_F(ObstacleTest, APieceThatIsLinkedWhileItsCageOpensGetsItsSizeBack) {
  Object::New("constants").Add<ConstantsManager>();  // the piece comes out of the cage a little larger
  Start({Cage(static_cast<int>(PieceType::Red)) + " RH"});
  const float size = Game::Common::Constants::InitialVisualContainerScale.x;
  const auto sizeNow = [&] { return At(0, 0).Cell->visualContainer->GetTransform().LocalScale().x; };
  Hit({{0, 0}, {0, 0}});
  // Waits for the moment when the released piece is more than 0.5% too large. Linking it right
  // then must not make that size the one it returns to.
  ASSERT_TRUE(World->RunUntil([&] { return At(0, 0).IsPiece() && sizeNow() > size * 1.005f; }, 5));
  At(0, 0).Piece()->StartAddedToLinkAnim(0);
  World->Run(0.5);
  At(0, 0).Piece()->StopAddedToLinkAnim(false, PieceState::Stationary, 0);
  World->Run(0.5);
  EXPECT_FLOAT_EQ(sizeNow(), size);
}

TEST_F(ObstacleTest, ACagedRandomPieceIsDrawnFromTheWeights) {
  // Purple is the only piece with a weight, which makes the draw certain. Build is called directly
  // because Start takes no weights.
  Level& level = Build(LevelJson::DeserializeLevelFromLevelJson(LevelFromRows({Cage(1)}, "1_C", "P:1")));
  EXPECT_EQ(At(0, 0).Cell->CarriedCellId, static_cast<int>(PieceType::Purple));
  // The drawn piece is also written back to the level data, so the level and the cell agree.
  EXPECT_EQ(dynamic_cast<CageObstacleExtra&>(*level.boardCellMetas[0]->extra).itemType, At(0, 0).Cell->CarriedCellId);
}

TEST_F(ObstacleTest, ALargeItemLeavesItsCageOnlyWhenItHasRoom) {
  Start({"N N", Cage(3017, ",\"ceH\":1") + " N"});
  Play({{0, 0}, {1, 0}, {1, 1}});
  // The released vault spans 2x2 cells, so (1,1) holds it as well.
  ASSERT_EQ(IdAt(1, 1), static_cast<int>(ObstacleType::Vault));
  EXPECT_FALSE(At(0, 0).Cell->visualSpriteRenderer->IsEnabled()) << "the door shows at health 1";

  // Now an obstacle stands on (1,0), where the vault would have to lie. The cage still breaks, but
  // nothing takes its place.
  Start({"N N", Cage(3017) + " OB"});
  Play({{0, 0}});
  EXPECT_THAT(Rows(), ElementsAre("..", ".X"));
}

TEST_F(ObstacleTest, AVaultShowsItsDoorOnlyAboveHealthOne) {
  Start({"N N", "OV%2 N"});
  const auto& vault = ItemAt<VaultObstacle>(0, 0);
  EXPECT_TRUE(vault.visualSpriteRenderer->IsEnabled());
  Play({{1, 1}});
  EXPECT_FALSE(vault.visualSpriteRenderer->IsEnabled());
  EXPECT_TRUE(vault.visualRewardSpriteRenderer->IsEnabled());
  World->Run(0.5);
  // The reward has drifted upwards by now; its height is kept to show below that reuse puts it
  // back.
  const float floating = vault.visualRewardSpriteRenderer->GetTransform().LocalPosition().y;
  Play({{1, 1}});
  EXPECT_EQ(Exploded(ObstacleType::Vault), 1);

  Start({"N N", "OV N"});
  // The pool must hand out the same object again. Otherwise the checks below would say nothing
  // about what a used vault resets.
  ASSERT_EQ(&ItemAt<VaultObstacle>(0, 0), &vault);
  EXPECT_TRUE(vault.visualSpriteRenderer->IsEnabled());
  EXPECT_LT(vault.visualRewardSpriteRenderer->GetTransform().LocalPosition().y, floating);
}

TEST_F(ObstacleTest, ACloudMakerCoversItsNeighboursButNotLargeOrUnbreakableOnes) {
  Start({"G OH N N", "Y OCM OLB N", "B R . ."}, "1_OH");
  // The maker at (1,1) reaches diagonal cells too. Of its eight neighbours the ticket box, the two
  // cells of the large box and the empty (2,0) stay bare, which leaves four.
  Hit({{1, 1}});
  const int damageId = Level::DamageID;
  // The cell is closed to links from the hit until its cloud has landed, about half a second
  // later.
  EXPECT_FALSE(At(0, 0).IsBoardCellLinkable);
  World->Run(0.5);
  EXPECT_FALSE(At(0, 0).IsShielded());
  EXPECT_EQ(Board().BoardState, BoardState::Shifting) << "the board settled before the clouds were laid";
  World->Run(0.1);
  BoardCells covered = BoardUtils::AllBoardCells;
  std::erase_if(covered, [](const auto& cell) { return !cell->IsShielded(); });
  EXPECT_THAT(Places(covered), ElementsAre(Vec2Int(0, 2), Vec2Int(0, 1), Vec2Int(0, 0), Vec2Int(1, 0)));
  EXPECT_TRUE(At(0, 0).IsBoardCellLinkable);
  // The cloud already carries the id of the hit that made it, so the same turn cannot damage it.
  EXPECT_TRUE(At(0, 0).Shields[0]->DoesHaveDamageId(damageId));
}

TEST_F(ObstacleTest, TheCloudsOfTheLastCloudMakerKeepTheLevelOpen) {
  Start({"G OCM%1"}, "1_OCM");
  Play({{1, 0}});
  EXPECT_EQ(Board().BoardState, BoardState::UserControl);
  ASSERT_TRUE(At(1, 0).IsShielded());
  EXPECT_TRUE(At(1, 0).Shields[0]->DoesHaveDamageId(Level::DamageID));
  // The mission goes on with the clouds: one on the left piece and one on the maker's own cell.
  EXPECT_EQ(MissionCount(), 2);
  Play({{0, 0}, {1, 0}});
  EXPECT_EQ(Board().BoardState, BoardState::MissionCompleted);
}

TEST_F(ObstacleTest, ARoadBlockReleasesOneCellPerHitAndCountsOnce) {
  const struct {
    std::vector<std::string> Rows;
    // Pivot is the fixed end and Step points away from it. Size is the expected CustomSize, 4
    // along the axis for Right, Left and Top but 1 by 1 for Down.
    Vec2Int Pivot, Step, Size;
  } cases[] = {{{RoadBlock(3, Direction::Right) + " N N N"}, {0, 0}, {1, 0}, {4, 1}},
               {{"N N N " + RoadBlock(3, Direction::Left)}, {3, 0}, {-1, 0}, {4, 1}},
               {{"N", "N", "N", RoadBlock(3, Direction::Top)}, {0, 0}, {0, 1}, {1, 4}},
               {{RoadBlock(3, Direction::Down), "N", "N", "N"}, {0, 3}, {0, -1}, {1, 1}}};
  for (const auto& each : cases) {
    SCOPED_TRACE(testing::PrintToString(each.Rows));
    Start(each.Rows);
    Completions.clear();
    EXPECT_EQ(At(each.Pivot.x, each.Pivot.y).Cell->CustomSize, each.Size);
    for (int length = 3; length > 0; --length) {
      // The far end goes first. For the block that points left from x = 3 the ends are 0, 1 and 2,
      // and the last hit frees the pivot along with its neighbour.
      const Vec2Int end = each.Pivot + Vec2Int(each.Step.x * length, each.Step.y * length);
      ASSERT_TRUE(At(end.x, end.y).IsObstacle());
      EXPECT_EQ(Exploded(ObstacleType::RoadBlock), 0);
      Play({end});
      EXPECT_FALSE(At(end.x, end.y).Cell);
    }
    EXPECT_FALSE(At(each.Pivot.x, each.Pivot.y).Cell);
    EXPECT_EQ(Exploded(ObstacleType::RoadBlock), 1);
    // Even the hit that removes the block reports false; its destruction shows in the Exploded
    // count alone.
    EXPECT_EQ(Completions, Results(3, false));
  }
}

TEST_F(ObstacleTest, ASecondHitOnARoadBlockCompletesTheRunningRetraction) {
  Start({RoadBlock(3, Direction::Right) + " N N N"});
  Hit({{0, 0}});
  World->Run(0.1);
  EXPECT_THAT(Rows(), ElementsAre("XXXX"));
  // The first retraction is finished on the spot, which frees the fourth cell, and a second one
  // starts that frees the third.
  Hit({{1, 0}});
  EXPECT_THAT(Rows(), ElementsAre("XXX."));
  At(0, 0).OccupyBoardCell(-1);
  At(0, 0).FreeBoardCell();
  EXPECT_EQ(At(0, 0).Obstacle()->ObstacleState, ObstacleState::Exploding) << "a released reservation woke it";
  ASSERT_TRUE(WaitUntilSettled());
  EXPECT_THAT(Rows(), ElementsAre("XX.."));
}

TEST_F(ObstacleTest, ARoadBlockIsCutAtTheEdgeOfTheBoard) {
  Start({"G " + RoadBlock(1000000, Direction::Right) + " N"});
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("has room for 1 of its 1000000 cells")));
  // The length was cut to 1, so one hit removes the whole block.
  Play({{1, 0}});
  EXPECT_EQ(Exploded(ObstacleType::RoadBlock), 1);
}

TEST_F(ObstacleTest, SoilIsDestroyedStepByStepFromTheTileThatBroke) {
  const std::string s = Soil1 + " ";
  // The hit tile (2,0) has one health and starts the spread; the four other tiles of its group in
  // that row follow.
  Start({"N N G N N " + s, s + s + Soil1 + "%1 " + s + s + Soil2}, "9_OSo");
  Hit({{2, 0}, {3, 0}});
  EXPECT_EQ(Completions, (Results{true, false}));
  for (const int destroyed : {1, 3, 5}) {
    // The checks fall at 0.06, 0.185 and 0.31 s, between the steps. Each step breaks one more tile
    // on either side: 1, then 3, then 5.
    World->Run(destroyed == 1 ? 0.06 : 0.125);
    EXPECT_EQ(Exploded(ObstacleType::Soil), destroyed);
    EXPECT_EQ(Board().BoardState, BoardState::Shifting);
    EXPECT_EQ(PieceAt(2, 1).PieceState, PieceState::Stationary) << "the board shifted before the last tile";
  }
  ASSERT_TRUE(WaitUntilSettled());
  EXPECT_EQ(MissionCount(), 4);
  EXPECT_TRUE(At(2, 0).IsPiece());
  EXPECT_TRUE(At(5, 1).IsObstacle()) << "it spread diagonally";
  EXPECT_TRUE(At(5, 0).IsObstacle()) << "it spread to another group";
}

TEST_F(ObstacleTest, SoilTilesKnowTheirGroupAndShakeOncePerHit) {
  Start({Soil1 + " " + Soil2, Soil1 + " " + Soil1});
  const auto& corner = ItemAt<SoilObstacle>(0, 0);
  EXPECT_EQ(static_cast<int>(corner.soilCornerType), 2 + 16);
  // Above and to the right lies the same group, but the diagonal tile belongs to the other one, so
  // this quarter shows an open corner.
  EXPECT_EQ(corner.topRightSoilQuarterSpriteRenderer->sprite.Name(), "items/soil-top-right-open-corner");
  EXPECT_FALSE(ItemAt<SoilObstacle>(1, 0).topLeftSoilQuarterSpriteRenderer->sprite);
  Play({{0, 0}, {1, 0}, {0, 1}});
  EXPECT_EQ(SoilGroupController::SoilGroups.at(1).GroupDamageIds.size(), 1u);
  EXPECT_EQ(HealthAt(1, 0), 2);
}

TEST_F(ObstacleTest, ALevelWithoutMissionsIsWonByItsFirstMove) {
  // The missions are removed after the level is built; the first turn that settles then finds none
  // open.
  Start({"G G G"}).missions.clear();
  Play({{0, 0}});
  EXPECT_EQ(Board().BoardState, BoardState::MissionCompleted);
}

TEST_F(ObstacleTest, ALargeShieldPassesTheDamageIdToEveryItemThatItCovered) {
  Start({"G G", "G_SLC%1 G"});
  // The shield is written at (0,0) and hit through (1,1). Each item below must remember id 7, or
  // the same bomb could damage it right after the shield breaks.
  At(1, 1).TakeDamageToShield(Bomb, 7);
  for (const auto& cell : BoardUtils::AllBoardCells) {
    EXPECT_FALSE(cell->IsShielded());
    EXPECT_TRUE(cell->Cell->DoesHaveDamageId(7));
  }
}

TEST_F(ObstacleTest, APressedCurtainShakes) {
  Start({"G G", R"(G_Scu@{"width":2,"height":2} G)"});
  Shield& curtain = *At(0, 0).Shields[0];
  const Transform& cloth = curtain.GetRenderersForTutorial().front()->GetTransform();
  // A copy of the resting place, while cloth follows the moving transform.
  const Vec3 rest = cloth.Position();
  curtain.PlayNotLinkableAnimation(true);
  World->Run(0.05);
  EXPECT_GT(Engine::Distance(cloth.Position(), rest), 0.005f);
  World->Run(0.5);
  EXPECT_LT(Engine::Distance(cloth.Position(), rest), 0.0001f);
}

}  // namespace
