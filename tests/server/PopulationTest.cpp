/*
 * Checks the simulated players and teams that the server mixes with the real ones. Load gets the
 * population through a call of the server, and CountBelow turns it into numbers for the current
 * time of the clock. The other tests look at teams, rivals and the curve of a score, where the
 * same input must give the same result.
 */
#include "engine/frame/SteppedClock.h"
#include "server/population/Population.h"
#include "support/ServerTest.h"

using Server::Population;
using Server::SimulatedPlayer;

namespace {

constexpr double Month = 30 * 24 * 3600;

class PopulationTest : public ServerTest {
 protected:
  std::shared_ptr<const Population> Load() {
    Server::Call call = Backend->NewCall({}, {});
    return Population::Of(call);
  }
  // Whoever joins only later is left out, so the result depends on the clock as well as on the
  // level.
  int CountBelow(int level) {
    const auto population = Load();
    const Engine::DateTime now = Engine::Time::Utc();
    return static_cast<int>(std::count_if(population->Players.begin(), population->Players.end(), [&](auto& player) {
      return player.HasJoined(now) && player.LevelsAt(now) < level;
    }));
  }
};

TEST_F(PopulationTest, SomebodyIsAheadOnAlmostEveryLevel) {
  for (const double wait : {0.0, 12 * Month}) {
    Engine::SkipSteppedClock(wait);
    int levelsWithSomebody = 0;
    // The difference between two neighbouring counts is the number of players on exactly this
    // level: those below 21 without those below 20 are on level 20.
    for (int level = 1; level <= 650; ++level) levelsWithSomebody += CountBelow(level + 1) > CountBelow(level);
    EXPECT_GT(levelsWithSomebody, 500);
    EXPECT_GT(CountBelow(20), 50);
    const int leaguePlayers = CountBelow(1'000'000) - CountBelow(651);
    EXPECT_GT(leaguePlayers, 100);
    EXPECT_LT(leaguePlayers, 250) << "the board of the world begins with them, all on the same level";
  }
}

TEST_F(PopulationTest, TeamsSuitEveryLevelAndHaveNamesOfTheirOwn) {
  const auto population = Load();
  std::set<std::string> names;
  std::set<int> levels;
  for (const Server::SimulatedTeam& team : population->Teams) {
    names.insert(team.Name);
    levels.insert(team.RequiredLevel / 100);
    EXPECT_GE(team.Members.size(), 5u) << team.Name;
    EXPECT_LE(team.Members.size(), 45u) << team.Name;
    // A member is an index into Players, and the player's Team an index into Teams. Comparing
    // addresses shows that both lead back to the same team.
    for (const int member : team.Members) EXPECT_EQ(&population->Teams[population->Players[member].Team], &team);
    EXPECT_EQ(population->FindTeam(team.Id), &team);
  }
  EXPECT_EQ(names.size(), population->Teams.size());
  EXPECT_EQ(levels.size(), 7u);
  // Each looks somewhat like an id but must find nobody, also where only its beginning would fit,
  // as in "sim1x".
  for (const char* id : {"", "sim", "sim-1", "sim99999", "sim1x", "simteam1"}) EXPECT_FALSE(population->FindPlayer(id));
}

TEST_F(PopulationTest, RivalsAreCloseToThePlayerAndStayTheSame) {
  const auto population = Load();
  Server::Call call = Backend->NewCall({}, {});
  const auto rivals = population->Rivals(call, "race 1", 200, 4);
  ASSERT_EQ(rivals.size(), 4u);
  for (const SimulatedPlayer* rival : rivals) EXPECT_NEAR(rival->LevelsAt(call.Now), 200, 30);
  // The pointers themselves are compared, which works because both lists come from the one
  // population held here.
  EXPECT_EQ(population->Rivals(call, "race 1", 200, 4), rivals);
  EXPECT_NE(population->Rivals(call, "race 2", 200, 4), rivals);
}

TEST_F(PopulationTest, AScoreRisesToItsTotal) {
  for (int seed = 0; seed < 50; ++seed) {
    int before = 0;
    for (int step = 0; step <= 100; ++step) {
      // A new source with the same seed is made for each step, so that all 101 steps lie on one
      // curve.
      const int score = Server::ScoreAt(Engine::RandomSource(seed), step / 100.0, 40);
      EXPECT_GE(score, before);
      before = score;
    }
    EXPECT_EQ(Server::ScoreAt(Engine::RandomSource(seed), 0, 40), 0);
    EXPECT_EQ(before, 40);
  }
}

}  // namespace
