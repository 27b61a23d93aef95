/*
 * Checks obstacles that fire when their health runs out and then refill instead of leaving the
 * board. The tests hit a spawner, let the world run, and read the damage done to its neighbours.
 * Since a spawner is not destroyed, its own ItemExploded count stays 0.
 */
#include "ObstacleTest.h"
#include "board/obstacles/spawners/RocketSpawnerObstacle.h"

namespace {

using ObstacleSpawnersTest = ObstacleTest;

TEST_F(ObstacleSpawnersTest, APropellerSpawnerLaunchesOneProjectileAndRefills) {
  Start({"OPS%2 . OPS . . OB"});
  Play({{0, 0}});
  Hit({{0, 0}});
  Hit({{0, 0}});
  // The emptying hit reports true although the spawner stays; the one after it finds the spawner
  // busy and reports false.
  EXPECT_EQ(Completions, (Results{false, true, false}));
  EXPECT_EQ(At(0, 0).Obstacle()->ObstacleState, ObstacleState::Exploding);
  ASSERT_TRUE(WaitUntilSettled());
  EXPECT_EQ(HealthAt(0, 0), 3);
  EXPECT_EQ(HealthAt(2, 0), 3);
  EXPECT_EQ(HealthAt(5, 0), 2);
  EXPECT_EQ(Exploded(ObstacleType::PropellerSpawner), 0);
}

TEST_F(ObstacleSpawnersTest, ARocketSpawnerFiresACrossAndRefills) {
  Start({"OB OB", "ORS%1 OB"});
  Hit({{0, 0}});
  EXPECT_EQ(HealthAt(0, 0), 3);
  World->Run(0.25);
  EXPECT_EQ(At(1, 0).OccupiedCount, 1);
  Hit({{0, 0}});
  EXPECT_EQ(At(1, 0).OccupiedCount, 2) << "a second hit fires the waiting cross at once";
  ASSERT_TRUE(WaitUntilSettled());
  // One cross in all: both straight neighbours drop from 3 to 2 and the diagonal one keeps 3. The
  // spawner refilled to 3 and then lost one to the second hit.
  EXPECT_EQ(std::vector({HealthAt(0, 0), HealthAt(1, 0), HealthAt(0, 1), HealthAt(1, 1)}), std::vector({2, 2, 2, 3}));
  EXPECT_EQ(ItemAt<RocketSpawnerObstacle>(0, 0).CalculatePropellerPriorityPoint(), 20);
  EXPECT_EQ(Exploded(ObstacleType::RocketSpawner), 0);
}

TEST_F(ObstacleSpawnersTest, ARocketSpawnerThatKeepsFiringLosesPriorityUntilTheNextLink) {
  Start({"ORS RH", "OB OB"});
  std::vector<int> priorities;
  for (int crosses = 0; crosses <= 6; ++crosses) {
    priorities.push_back(At(0, 1).Cell->GetPropellerPriorityPoint(0, 1));
    // With one health left, a single hit fires. Entry n of priorities is thus read after n
    // crosses: still 10 after three, then 5 less for each further one.
    At(0, 1).Cell->UpdateHealth(1);
    Play({{0, 1}});
  }
  EXPECT_EQ(priorities, std::vector({10, 10, 10, 10, 5, 0, -5}));
  Signals::Get<LinkFinished>().Dispatch();
  EXPECT_EQ(At(0, 1).Cell->GetPropellerPriorityPoint(0, 1), 10);
}

TEST_F(ObstacleSpawnersTest, RocketSpawnersThatHitEachOtherStopFiring) {
  // The mission of 1000 keeps the ticket box open, so it counts the rockets that reach it.
  Start({"ORS%1 ORS%1 ORS%1 ORS%1 ORS%1 OH"}, "1000_OH");
  Play({{0, 0}});
  EXPECT_GT(Exploded(ObstacleType::TicketBox), RocketSpawnerObstacle::MaxCrossesPerLink);
  EXPECT_LE(Exploded(ObstacleType::TicketBox), 5 * RocketSpawnerObstacle::MaxCrossesPerLink);
}

}  // namespace
