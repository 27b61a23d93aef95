/*
 * Builds small boards from text, hits chosen cells and checks what spawners, explosives, light
 * bulbs and paint buckets leave behind. Rows are listed from the top, so (0, 0) is the first cell
 * of the last one. Start lays out a new board with its missions, and Play or Hit strikes the
 * cells. Tests that look into a running effect use Hit and advance the world themselves.
 */
#include "ObstacleTest.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardScans.h"
#include "board/items/MetaManager.h"
#include "board/items/Shield.h"
#include "board/pieces/PaintBucketUtils.h"
#include "board/specials/combos/ColorBlasterWithColorBlasterController.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"

namespace {

using testing::ElementsAre;
using BlockerPiecesTest = ObstacleTest;

TEST_F(BlockerPiecesTest, ABubbleSpawnerCoversFreeCellsAndKeepsTheLevelOpenUntilThen) {
  Start({"G_SG OH N N", "Y BSP OLB N", "B R . ."}, "1_BSP,0_SBu");
  Hit({{1, 1}});
  // Read right after the hit, because the bubbles that land later must still carry the id of this
  // hit.
  const int damageId = Level::DamageID;
  World->Run(0.5);
  EXPECT_EQ(Board().BoardState, BoardState::Shifting);
  At(0, 0).AddShieldToBoardCell(ShieldType::Grass, {}, false);  // while its bubble flies
  ASSERT_TRUE(WaitUntilSettled());
  EXPECT_EQ(Board().BoardState, BoardState::UserControl);
  EXPECT_EQ(BoardUtils::GetShieldCountOnBoard(static_cast<int>(ShieldType::Bubble)), 3);
  EXPECT_EQ(MissionCount(1), 3);
  EXPECT_TRUE(At(1, 1).Shields.at(0)->DoesHaveDamageId(damageId));
}

// Both cells are covered, so no bubble can land. The second turn must still complete the mission.
TEST_F(BlockerPiecesTest, ABubbleSpawnerWithoutAFreeCellHoldsNothing) {
  Start({"BSP%2_SG G_SG"}, "1_BSP");
  Play({{0, 0}}, DamageType::NearbyRed);
  Play({{0, 0}}, DamageType::NearbyRed);
  EXPECT_EQ(Completions, (Results{false, true}));
  EXPECT_EQ(Board().BoardState, BoardState::MissionCompleted);
}

TEST_F(BlockerPiecesTest, AnObstacleSpawnerLeavesAnObstacleThatIgnoresTheSameHit) {
  Start({"G", "OSP"});
  // One hit names the cell twice. The first strike turns the spawner into an obstacle, which must
  // survive the second; only the separate hit below removes it.
  Play({{0, 0}, {0, 0}});
  EXPECT_EQ(Completions, (Results{true, false}));
  EXPECT_EQ(Exploded(PieceType::ObstacleSpawner), 1);
  EXPECT_EQ(IdAt(0, 0), static_cast<int>(ObstacleType::SpawnedObstacle));
  Play({{0, 0}});
  EXPECT_TRUE(At(0, 0).IsPiece());
}

TEST_F(BlockerPiecesTest, AnExplosiveHitsEachNeighbourOnceAfterItsDelay) {
  Start({"OB%1 N N OB", "EP OLB N OB"});
  Hit({{0, 0}});
  const SortingOrders& orders = ConstantsManager::SortingOrders();
  EXPECT_EQ(PieceAt(0, 0).SpineController->GetSortingOrder(), orders.explosivePieceOnTakeDamage);
  World->Run(0.7);
  EXPECT_EQ(PieceAt(0, 0).SpineController->GetSortingOrder(), orders.explosivePieceHp1);
  Hit({{0, 0}});
  // Still within the delay, so the neighbour has its full health of 4.
  World->Run(0.45);
  EXPECT_EQ(HealthAt(1, 0), 4);
  ASSERT_TRUE(WaitUntilSettled());
  EXPECT_EQ(HealthAt(1, 0), 3);
  EXPECT_EQ(HealthAt(3, 0), 3);
  EXPECT_THAT(Rows(), ElementsAre(".XXX", ".XXX"));

  Start({"EP%1 ."});
  Hit({{0, 0}});
  EXPECT_THAT(Rows(), ElementsAre(".#")) << "without neighbours there is no delay";
}

TEST_F(BlockerPiecesTest, ALightBulbIsRestoredByATurnWithoutAHit) {
  Start({"LBu LBR RH OS"});
  Play({{0, 0}, {1, 0}}, DamageType::NearbyBlue);
  EXPECT_EQ(HealthAt(0, 0), 1);
  EXPECT_EQ(HealthAt(1, 0), 2);
  // This turn hits neither bulb, so the first one regains its lost point.
  Play({{3, 0}});
  EXPECT_EQ(HealthAt(0, 0), 2);
  Play({{0, 0}, {1, 0}}, DamageType::NearbyRed);
  Play({{1, 0}});
  EXPECT_EQ(HealthAt(0, 0), 2);
  EXPECT_EQ(Exploded(PieceType::LightBulbRed), 1);
}

TEST_F(BlockerPiecesTest, PaintGoesFirstToPiecesThatThenFormALink) {
  Start({"G Y B G Y B", "Y B G Y B G", "B G Y B R R"});
  auto meta =
      std::static_pointer_cast<const PaintBucketPieceMeta>(MetaManager::TryGetPieceMeta(PieceType::PaintBucketRed));
  // These four cells touch the two red pieces at (4, 0) and (5, 0), so painting them makes one
  // link of six.
  EXPECT_THAT(Places(PaintBucketUtils::CheckBoardRegionsForPaintBucket(*meta)),
              testing::UnorderedElementsAre(Vec2Int(3, 0), Vec2Int(3, 1), Vec2Int(4, 1), Vec2Int(5, 1)));
  // A copy, so that the shared settings stay as they are for other tests.
  PaintBucketPieceMeta changed = *meta;
  changed.paintAmount = 2;
  EXPECT_EQ(PaintBucketUtils::CheckBoardRegionsForPaintBucket(changed).size(), 2u);
  // An area seven cells wide does not fit into six columns, so no place is found.
  changed.paintArea = {7, 1};
  EXPECT_TRUE(PaintBucketUtils::CheckBoardRegionsForPaintBucket(changed).empty());
}

// No time passes between the end of the link animation and the paint, so whatever the animation
// changed on the sprite has to be undone by then.
TEST_F(BlockerPiecesTest, APieceThatIsPaintedRightAfterLeavingALinkIsMaskedAgain) {
  Start({"PBR G RH"});
  Piece& piece = PieceAt(1, 0);
  piece.StartAddedToLinkAnim(0);
  piece.StopAddedToLinkAnim(false, PieceState::Stationary, 0);
  Play({{0, 0}});
  EXPECT_EQ(piece.GetPieceType(), PieceType::Red);
  EXPECT_EQ(piece.visualSpriteRenderer->maskMode, Engine::MaskMode::VisibleOutside);
}

TEST_F(BlockerPiecesTest, APaintBucketRepaintsUpToItsAmount) {
  const struct {
    std::string Row;
    int Red;
    bool IsDoubleBlast = false;
  } cases[] = {{"PBR G Y B G Y B G RH", 5}, {"PBR G CP G_SC R Ba RH", 3}, {"PBR RH", 0}, {"PBR G G G", 0, true}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Row);
    Start({each.Row});
    // The flag is static, so each row sets it anew; while it is on, nothing is painted.
    ColorBlasterWithColorBlasterController::IsColorBlasterWithColorBlasterActive = each.IsDoubleBlast;
    Play({{0, 0}});
    EXPECT_EQ(BoardUtils::GetItemCountByItemId(static_cast<int>(PieceType::Red)), each.Red);
    EXPECT_FALSE(At(0, 0).Cell);
  }
}

TEST_F(BlockerPiecesTest, PropellersPreferOnlyTheBucketsThatAMissionCounts) {
  Start({"PBR PBG"}, "1_PBG");
  EXPECT_EQ(PieceAt(0, 0).GetPropellerPriorityPoint(0, 0), 1);
  EXPECT_EQ(PieceAt(1, 0).GetPropellerPriorityPoint(1, 0), 10);
}

}  // namespace
