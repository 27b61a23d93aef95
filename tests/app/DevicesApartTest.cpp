// Events, races and the piggy bank of a player whose devices have played apart: what one of them has won counts though
// the other one is further.
#include "engine/device/ProductStore.h"
#include "events/races/BadgeRaceEventManager.h"
#include "events/rush/RushEventManager.h"
#include "events/team_progressive/TeamProgressiveEventManager.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/teams/TeamManager.h"
#include "store/piggy_bank/PiggyBankManager.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/DevicesTest.h"

namespace {

using DevicesApartTest = DevicesTest;

// The first device collects 5 points with a network and the second one 60 without. The season ends
// on the first device before those 60 are sent, so they have to find their way into a season that
// is already over.
TEST_F(DevicesApartTest, StepsThatWereWonOfflineOutliveTheEndOfTheSeason) {
  const auto points = [](const std::optional<JourneyPassEventData>& season) {
    int sum = 0;
    if (season)
      for (const JourneyPassEventStepData& step : season->journeyPassEventStepDatas) sum += step.collectedPoint;
    return sum;
  };
  const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
  const auto& ended = JourneyPassEventSaveData::PreviousJourneyPassEventData;
  const DateTime april = std::chrono::sys_days(std::chrono::year(2026) / 4 / 1);
  Time::UseSteppedClock(april - std::chrono::days(2));
  ASSERT_TRUE(Start("first"));
  GlobalSaveData::SetLevelForDebug(40);
  ASSERT_TRUE(Link());
  ASSERT_TRUE(World->RunUntil([&] { return season.has_value(); }, 60));
  JourneyPassEventManager::SetTutorialShown();
  JourneyPassEventManager::Join();
  JourneyPassEventManager::Instance()->ProcessGainedPoints(5);
  Exchange();
  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(Link());
  ASSERT_TRUE(Start("second", false));
  JourneyPassEventManager::Instance()->ProcessGainedPoints(60);
  SaveManager::SaveAll();

  // 240 seconds from 23:57 lead to 00:01 on 1 April, so the season changes while the game is
  // running and not at a start.
  Time::UseSteppedClock(april - std::chrono::minutes(3));
  ASSERT_TRUE(Start("first"));
  World->Run(240);  // left open over midnight
  ASSERT_TRUE(ended);
  ASSERT_EQ(points(ended), 5);
  // The second device has to come first, for it alone holds the 60 points. The first one can then
  // fetch the sum, 5 + 60 = 65.
  for (const char* device : {"second", "first"}) {
    ASSERT_TRUE(Start(device));
    EXPECT_EQ(points(ended), 65) << device;
  }
  EXPECT_GT(ended->GetUnClaimedRewardCount(), 10);
}

TEST_F(DevicesApartTest, AWonRaceIsPaidOnceThoughTheOtherDeviceIsInTheNextRace) {
  SetRemote("RushEventRewardType", "12");
  SetRemote("RushEventRewardAmount", "1000");
  // Whole division counts the prizes and ignores a few breakers from elsewhere: 1,003 give 1,
  // while a prize that was paid twice gives 2.
  const auto prizes = [] { return SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::ColumnBreaker) / 1000; };
  const auto join = [this] {
    Signals::Get<RushEventJoinRequested>().Dispatch();
    World->Run(1);
    ASSERT_TRUE(RushEventManager::IsRushEventActive());
  };
  const DateTime monday = std::chrono::sys_days(std::chrono::year(2026) / 3 / 2) + std::chrono::hours(12);
  Time::UseSteppedClock(monday);
  LinkBoth(60);
  ASSERT_TRUE(Start("second", false));
  join();
  Do("debug rush-score 5000");
  SaveManager::SaveAll();
  // The first device closes its race as lost and joins another one on two days running, so later
  // races are known when the win arrives.
  for (const int day : {1, 2}) {
    Time::UseSteppedClock(monday + std::chrono::days(day));
    ASSERT_TRUE(Start("first"));
    RushRace().isFinishedStateObservedFromUser = true;  // lost
    Signals::Get<RushEventFinishedObserved>().Dispatch();
    join();
    Exchange();
  }
  // The second device brings its win in the first round. The other two rounds see that neither the
  // other device nor another visit pays it again.
  for (const char* device : {"second", "first", "second"}) {
    ASSERT_TRUE(Start(device));
    EXPECT_TRUE(RushEventManager::IsRushEventActive());
    RushEventManager& races = *RushEventManager::Instance();
    if (races.CanShowAutoPopup()) races.ShowAutoPopup();
    Exchange();
    EXPECT_EQ(prizes(), 1);
    EXPECT_EQ(Owned(), OnServer());
  }
}

TEST_F(DevicesApartTest, TheGoldOfThisDeviceGoesIntoTheNextJarWhenTheOtherOneBuysTheFirst) {
  SetRemote("PiggyBankAvailable", "true");
  SetRemote("PiggyBankDataJson", R"({"breakableMin": 600, "breakableMax": 900, "iapId": "piggy_bank_kw"})");
  const auto save = [this](int gold) {
    PiggyBankManager::Instance()->AddLevelEndAmount(gold);
    Exchange();
  };
  const auto saved = [] { return PiggyBankManager::Instance()->CurrentPiggyBankAmount(); };
  // 300 from each device make 600, which is breakableMin, so the shared jar can be bought.
  for (const char* device : {"first", "second"}) {
    ASSERT_TRUE(Start(device));
    ASSERT_TRUE(Link());
    Do("debug level 60");
    Exchange();
    ASSERT_TRUE(Start(device));  // unlocks the jar
    save(300);
  }
  ASSERT_TRUE(Start("second", false));
  // These 172 stay on the second device, and the first one still sees 600 when it buys.
  save(172);
  ASSERT_TRUE(Start("first"));
  ASSERT_EQ(saved(), 600);
  const int gold = GlobalSaveData::PlayerGold();
  PiggyBankManager::Instance()->Purchase({});
  World->Run(1);
  Engine::ProductStore::Current().Answer(true);
  Exchange();
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 600);
  EXPECT_EQ(saved(), 0);
  // The 172 have to outlive the emptied jar. The last round sees that they are not added again,
  // which would show 344.
  for (const char* device : {"second", "first", "second"}) {
    ASSERT_TRUE(Start(device));
    EXPECT_EQ(saved(), 172) << device;
  }
}

// One device wins levels without a network, and the other one has joined the next run before it returns.
class UnsentPointsTest : public DevicesApartTest {
 protected:
  // The day counts from 2 March 2026, so 4 is 6 March, and the later run is looked at 14 days
  // after that. The join function is called for both devices and once more in the later run, so it
  // has to bear repetition.
  void ExpectPointsOnlyInTheirRun(int day, const std::function<void()>& join, const std::function<int()>& score) {
    const DateTime begin = std::chrono::sys_days(std::chrono::year(2026) / 3 / 2) + std::chrono::days(day);
    Time::UseSteppedClock(begin + std::chrono::hours(12));
    for (const char* device : {"first", "second"}) {
      ASSERT_TRUE(Start(device));
      ASSERT_TRUE(Link());
      join();
    }
    // Only the second device is open now, so it alone knows of the two wins that follow.
    SetOnline(Address, false);  // the network goes while the game is open
    for (int level = 0; level < 2; ++level) Signals::Get<LevelFinished>().Dispatch(true);
    World->Run(1);
    SaveManager::SaveAll();

    Time::UseSteppedClock(begin + std::chrono::days(14) + std::chrono::hours(12));
    ASSERT_TRUE(Start("first"));
    join();
    const int before = score();
    // The badge race gives -1 for a player who is not in the run, and comparing two of those would
    // prove nothing.
    ASSERT_GE(before, 0);
    for (const char* device : {"second", "first"}) {
      ASSERT_TRUE(Start(device));
      World->Run(70);
      EXPECT_EQ(score(), before) << device;
    }
  }
};

TEST_F(UnsentPointsTest, BadgeRace) {
  const auto join = [this] {
    if (GlobalSaveData::Level() < 60) Do("debug level 60");
    Exchange();
    BadgeRaceEventManager::Instance()->OperateBeforeMenuRewardsShowing();
    Exchange();
  };
  ExpectPointsOnlyInTheirRun(4, join, [] {
    for (const BadgeRaceEventUser& user : BadgeRaceEventManager::Instance()->BadgeRaceEventInformation().Users())
      if (user.userID == UserUtils::UserId()) return user.badge;
    return -1;
  });
}

TEST_F(UnsentPointsTest, PinParty) {
  const auto join = [this] {
    // A player with a team only exchanges, so the second device and the later run keep the team
    // that the first call made.
    if (TeamManager::Instance()->MyPlayerTeamData()) return Exchange();
    Do("debug level 61");  // no bonus level, which brings none
    Earn(1000);
    Exchange();
    GlobalSaveData::SetUsername("Ann");
    TeamManager::Instance()->CreateMyTeam("1", "Knots", "", true, 0, {});
    Exchange();
  };
  ExpectPointsOnlyInTheirRun(
      9, join, [] { return TeamProgressiveEventManager::Instance()->EventData().PinsOf(UserUtils::UserId()); });
}

TEST_F(UnsentPointsTest, League) {
  const auto join = [this] {
    if (GlobalSaveData::Level() < 651) Do("debug level 651");
    Exchange();
    EndlessLeagueManager::FetchLeaderboardData(8);
    Exchange();
  };
  ExpectPointsOnlyInTheirRun(1, join, [] { return EndlessLeagueManager::GetMyScore(); });
}

}  // namespace
