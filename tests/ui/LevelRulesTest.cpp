/*
 * Checks three sets of level rules by writing their inputs straight into fields and configs and
 * reading the answer back. The gate test keeps one LevelStartGate and changes it step by step, so
 * each expectation rests on every change above it. The hint and continue tests go through static
 * values of RemoteConfigs and Level, which the rules read at each call. In the continue test the
 * number of paid continues carries over from one block to the next, so its blocks cannot be
 * reordered.
 */
#include <vector>

#include "board/level/Level.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/RewardTypes.h"
#include "social/leaderboards/EndlessLeagueData.h"
#include "support/GameTest.h"
#include "ui/level/out_of_moves/ContinueOffer.h"
#include "ui/level/start/LevelStartGate.h"

namespace {

class LevelRulesTest : public GameTest {};

// Each step removes the reason for the outcome before, so the order of the rules is checked too.
TEST_F(LevelRulesTest, TheFirstMatchingRuleGatesTheStart) {
  using enum LevelStartGate::Outcome;
  // Nearly every reason is set at once, so the first answer shows which rule wins. The version and
  // the two level numbers matter only once a league is present.
  LevelStartGate gate{.HasFinishedNormalLevels = true,
                      .IsOnline = true,
                      .MustShowLeaderboard = true,
                      .MustCompleteScenes = true,
                      .HasJoinedLeague = true,
                      .IsLeagueFinishedButOffline = true,
                      .AppVersion = "2.9.5",
                      .LevelCount = 99,
                      .PlayerLevel = 100};
  EXPECT_EQ(gate.Decide(), WaitForLeagueData);
  gate.IsOnline = false;
  EXPECT_EQ(gate.Decide(), LeagueLeaderboard);
  gate.MustShowLeaderboard = false;
  EXPECT_EQ(gate.Decide(), CompleteScenesFirst);
  gate.MustCompleteScenes = false;
  EXPECT_EQ(gate.Decide(), EnterLeague);
  gate.HasEnteredLeagueScene = true;
  EXPECT_EQ(gate.Decide(), InternetNeeded);
  gate.IsLeagueFinishedButOffline = false;
  EXPECT_EQ(gate.Decide(), FetchLeague);

  // The reference points into the gate, so later writes through it are seen by the next Decide().
  EndlessLeagueData& league = gate.League.emplace();
  league.leagueMinLevel = 100;
  const std::pair<const char*, LevelStartGate::Outcome> versions[] = {
      {"2.10.0", UpdateNeeded},    {"2.9.5.1", UpdateNeeded},   {"2.x", UnreadableVersion},
      {"2..9", UnreadableVersion}, {"2.9.5.0", WaitForResults}, {"1.11", WaitForResults}};
  for (const auto& [version, outcome] : versions) {
    league.minGameVersion = version;
    EXPECT_EQ(gate.Decide(), outcome) << version;
  }
  // The minimum version is still 1.11 from the last round of the loop, so the level is what asks
  // for the update: 100 passed, 101 does not.
  league.leagueMinLevel = 101;
  EXPECT_EQ(gate.Decide(), UpdateNeeded);
  league.minGameVersion = "";
  EXPECT_EQ(gate.Decide(), RecoverLeague) << "without a minimum version the level count is not checked";
  league.userStatus = EndlessLeaguePlayerStatus::notJoined;
  EXPECT_EQ(gate.Decide(), WaitForResults);
  league.leagueRemainingTime = 60;
  gate.HasTriedRecovery = true;
  EXPECT_EQ(gate.Decide(), LeagueError);
  league.leagueStatus = EndlessLeagueStatus::waitingForResult;
  EXPECT_EQ(gate.Decide(), WaitForResults);
  gate.IsInLeague = true;
  EXPECT_EQ(gate.Decide(), StartPopup);
}

TEST_F(LevelRulesTest, HintLevelsFollowTheRate) {
  // Hints start at level 6 and repeat by the rate without its sign: -17 gives 6 and 6 + 17 = 23.
  // Levels 40 and 41 would be next for -17 and 5 but are left out, so the series ends before level
  // 59. Rate 0 leaves the first hint, -1 none.
  const std::pair<int, std::vector<int>> cases[] = {
      {5, {6, 11, 16, 21, 26, 31, 36}}, {0, {6}}, {-1, {}}, {-17, {6, 23}}};
  for (const auto& [rate, expected] : cases) {
    RemoteConfigs::HintLoadingScreenImpressionRate = rate;
    std::vector<int> levels;
    for (int level = 1; level < 60; ++level)
      if (IsHintLevel(level)) levels.push_back(level);
    EXPECT_EQ(levels, expected) << rate;
  }
}

TEST_F(LevelRulesTest, ContinuesFollowTheRemoteLists) {
  using enum Game::EventSystem::ProgressiveEvent::EventRewardType;
  // Each row is the offer after one more paid continue. The last row is repeated to show that the
  // offer stays at the end of the lists.
  const std::pair<int, ContinueOffer::Specials> offers[] = {{900, {}},
                                                            {1900, {RocketBooster}},
                                                            {2900, {RocketBooster, BombBooster}},
                                                            {3900, {BombBooster, ColorBlasterBooster}},
                                                            {4900, {ColorBlasterBooster, ColorBlasterBooster}},
                                                            {4900, {ColorBlasterBooster, ColorBlasterBooster}}};
  Level::MoveGoldPurchaseCount = 0;
  for (const auto& [cost, specials] : offers) {
    EXPECT_EQ(ContinueOffer::Cost(), cost);
    EXPECT_EQ(ContinueOffer::GetCurrentExtraMoveAdditionalRewards(), specials);
    ContinueOffer::CountPaidContinue();
  }
  // From the fifth opening on, each adds five moves up to 30: the eighth gives 10 + 3 * 5 = 25.
  for (const auto& [openings, moves] : {std::pair(4, 5), {5, 10}, {8, 25}, {9, 30}, {20, 30}}) {
    Level::ConsecutiveLevelFailBonusMoveCounter = openings;
    EXPECT_EQ(ContinueOffer::MoveCount(), moves) << openings;
  }

  Level::ConsecutiveLevelFailBonusMoveCounter = 0;
  // Six continues are counted by now, more than the two costs, so the last cost, 20, holds. The
  // empty list of amounts falls back to 5 moves.
  RemoteConfigs::MoveGoldPurchaseCosts = {10, 20};
  RemoteConfigs::MoveGoldPurchaseAmounts = {};
  RemoteConfigs::MoveGoldPurchaseSpecials = "7";
  EXPECT_EQ(std::pair(ContinueOffer::Cost(), ContinueOffer::MoveCount()), std::pair(20, 5));
  // An unknown special becomes a bomb and logs an error, so this call has to come before
  // TakeErrors().
  EXPECT_THAT(ContinueOffer::GetCurrentExtraMoveAdditionalRewards(), testing::ElementsAre(BombBooster));
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("Unhandled case at GetSpriteForAdditionalItemString for : 7"));
  Level::MoveGoldPurchaseCount = 0;
}

}  // namespace
