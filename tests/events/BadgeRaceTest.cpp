#include "events/races/BadgeRaceEventManager.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "sdk/core/util/UserUtils.h"
#include "support/LiveEventTest.h"
#include "support/LiveServer.h"

using BadgeRace = BadgeRaceEventManager;
using BadgeStatus = BadgeRaceEventUserStatus;

namespace {

TEST_F(LiveEventTest, TheBadgeRaceFromTheAutomaticJoinToTheReward) {
  // A Friday on which the race begins.
  Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2018) / 1 / 5) + std::chrono::days(14 * 220));
  LiveServer server(*World);
  ASSERT_TRUE(Begin() && WaitFor("MenuPanel"));
  Do("debug level 26");
  World->Run(10);
  BadgeRace& race = *BadgeRace::Instance();
  const auto fetch = [&] {
    Signals::Get<RequestFetchBadgeRaceEventLeaderboard>().Dispatch();
    World->Run(3);
    return race.BadgeRaceEventInformation().userStatus;
  };
  const auto badges = [&] {
    for (const BadgeRaceEventUser& user : race.BadgeRaceEventInformation().Users())
      if (user.userID == UserUtils::UserId()) return user.badge;
    return -1;
  };
  const auto finish = [&](bool isSuccess) {
    Signals::Get<LevelFinished>().Dispatch(isSuccess);
    World->Run(3);
  };
  ASSERT_EQ(fetch(), BadgeStatus::notjoined);
  race.OperateBeforeMenuRewardsShowing();
  World->Run(5);
  ASSERT_EQ(race.BadgeRaceEventInformation().userStatus, BadgeStatus::joined);
  EXPECT_EQ(badges(), 1) << "the level before joining is the first win";

  int total = 1;
  for (const int gain : {2, 4, 6, 10, 10}) {
    if (gain == 4) Do("debug server answer badgeRaceAction/setBadge lost");
    if (gain == 6) Do("debug server answer badgeRaceAction/setBadge 503");
    finish(true);
    EXPECT_EQ(badges(), total += gain);
  }
  finish(false);
  finish(true);
  EXPECT_EQ(badges(), total += 1);
  for (int i = 0; i < 30; ++i) finish(true);
  total = badges();
  fetch();
  EXPECT_EQ(badges(), total);

  Do("debug server end badge_race");
  ASSERT_EQ(fetch(), BadgeStatus::rewarded);
  EXPECT_EQ(badges(), total) << "the server has counted each badge once";
  EXPECT_EQ(race.GetMyPlayerRank(), 1);
  EXPECT_TRUE(race.IsPlayerRewarded());
  std::vector<bool> claims;
  for (int i = 0; i < 2; ++i) {
    race.GetReward({this, [&](bool isPaid) { claims.push_back(isPaid); }});
    World->Run(3);
  }
  EXPECT_THAT(claims, testing::ElementsAre(true, false));
}

}  // namespace
