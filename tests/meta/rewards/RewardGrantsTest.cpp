/*
 * Checks how rewards are read from text, merged into records and written to the save, and how
 * timed grants run against the clock. The text tests call plain functions and compare their
 * results. The fixture tests grant through signals, SaveRewards or the save classes, then read the
 * result back from the save and the managers. Many of them move the clock or the last-gained time
 * instead of waiting, so expected times can be compared exactly or to the minute.
 */
#include "RewardsTest.h"
#include "engine/data/EnumWords.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/DoubleRewardsRemoteSettings.h"
#include "meta/rewards/DoubleRewardsSaveData.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "support/RecordedAnalytics.h"

namespace {

using namespace Game::Common::Utils;
using namespace std::chrono_literals;
using testing::ElementsAre;

// Writes the whole list as one string, so a comparison covers order, grouping and amounts
// together. A BoardElementEarn record holding one rocket booster reads "BoardElementEarn 0
// +RocketBooster 1;". Null records are not allowed here.
std::string DescribeRecords(const MenuRewardsDatas& datas) {
  std::string text;
  for (const auto& data : datas) {
    text += Format("{} {}", Engine::EnumName(data->MenuRewardsType), data->Amount);
    // Other kinds of record give null here and print just their type and amount.
    if (const auto* elements = dynamic_cast<BoardElementEarnData*>(data.get()))
      for (const auto& [type, amount] : elements->EventRewardTypes)
        text += Format(" +{} {}", Engine::EnumName(type), amount);
    text += ";";
  }
  return text;
}

// A number is matched as text, so "1" is Gold but "01" is not. Case and spaces count too, and a
// number can be refused, as "2" and "16" are. Some names differ from their enum value:
// "colorBreakerPower" gives ColorBlaster.
TEST(RewardTextTest, OnlyExactNamesAndNumbersAreRewards) {
  using enum EventRewardType;
  const std::pair<const char*, EventRewardType> cases[] = {{"coin", Gold},
                                                           {"1", Gold},
                                                           {"hammerPower", TileBreakerPower},
                                                           {"colorBreakerPower", ColorBlaster},
                                                           {"bombBoosterTimer", BombBoosterTimed},
                                                           {"20", DoubleBoosterTimed},
                                                           {"Coin", None},
                                                           {" coin", None},
                                                           {"", None},
                                                           {"01", None},
                                                           {"2", None},
                                                           {"16", None},
                                                           {"healthTimer", None}};
  for (const auto& [text, type] : cases) EXPECT_EQ(ParseRewardType(text), type) << text;
}

// The order matters for short times: two entries of 30 seconds make 60 and so 1 minute, while
// converting each first would give 0. The conversion rounds down, so 59 seconds become 0 minutes.
TEST(RewardTextTest, EntriesAreSummedBeforeSecondsBecomeMinutes) {
  using enum EventRewardType;
  // The two Gold entries are not neighbours, yet they merge into 75 at the place of the first. The
  // boosters share one BoardElementEarn record whose own amount stays 0.
  const std::vector<EventTypeAmount> mixed{
      {Gold, 50}, {RocketBooster, 1}, {Gold, 25}, {BombBoosterTimed, 3600}, {UnlimitedHealthBooster, 1800}};
  const struct {
    std::vector<EventTypeAmount> Entries;
    // When false, timed amounts are passed on unchanged: 3600 stays 3600 instead of becoming 60.
    bool InSeconds;
    // A name that is not recognised leaves no record, so "diamonds" vanishes and just Health 2
    // remains.
    const char* Records;
  } cases[] = {
      {mixed, true, "Gold 75;UnlimitedHealth 30;BoardElementEarn 0 +RocketBooster 1 +BombBoosterTimed 60;"},
      {mixed, false, "Gold 75;UnlimitedHealth 1800;BoardElementEarn 0 +RocketBooster 1 +BombBoosterTimed 3600;"},
      {{{DoubleBoosterTimed, 30}, {DoubleBoosterTimed, 30}}, true, "DoubleBooster 1;"},
      {{{UnlimitedHealthBooster, 59}}, true, "UnlimitedHealth 0;"},
      {{{ParseRewardType("diamonds"), 500}, {Health, 2}}, false, "Health 2;"},
      {{{Star, 3}}, false, "Gold 3;"}};
  for (const auto& [entries, inSeconds, records] : cases)
    EXPECT_EQ(DescribeRecords(GetMenuRewardsDatas(entries, inSeconds)), records);
}

class RewardGrantsTest : public RewardsTest {};

TEST_F(RewardGrantsTest, RecordsThatCannotBeGrantedAreSkippedAndTheLastDiffInfoIsReused) {
  std::vector<std::string> reasonIds;
  // The listener reads the optional without a check, so each gold grant in this test has to carry
  // a DiffInfo.
  Signals::Get<RequestCollectGold>().AddListener(
      this, [&](int, const std::optional<DiffInfo>& diffInfo, bool) { reasonIds.push_back(diffInfo->reasonId); });
  Note<RequestGoldWidgetUseHistory>("gold history");
  Note<RequestHealthWidgetUseHistory>("health history");
  // The same record is passed twice below and must be granted twice, which makes 10 + 10 = 20.
  const auto gold = GetMenuRewardsData(EventRewardType::Gold, 10);
  const int before = GlobalSaveData::PlayerGold();

  // Four records come with two infos. The second gold, at index 3, lies beyond them and takes the
  // last one. The null and the unsupported booster before it are logged as errors but must not
  // stop the loop.
  SaveRewards({gold, nullptr, GetMenuRewardsData(EventRewardType::PropellerBooster, 1), gold}, true,
              std::vector<DiffInfo>{{Gift.diffReason, Gift.diffReasonAction, "first"},
                                    {Gift.diffReason, Gift.diffReasonAction, "second"}},
              false);
  EXPECT_EQ(GlobalSaveData::PlayerGold(), before + 20);
  EXPECT_THAT(reasonIds, ElementsAre("first", "second"));
  // The history is requested once although gold was granted twice, and not at all for health,
  // which was not granted.
  EXPECT_THAT(Events, ElementsAre("gold history"));
  EXPECT_THAT(TakeErrors(), ElementsAre("Unhandled case In OnMenuRewardsDataShowRequest !",
                                        "PropellerBooster SaveEventRewardType not implemented yet !"));
}

TEST_F(RewardGrantsTest, MinutesOfALockedBoosterStartWhenItUnlocks) {
  GlobalSaveData::BombBooster.isUnlocked = false;
  SaveEventRewardType(EventRewardType::BombBoosterTimed, 30, Gift, true);
  // While the booster is locked its minutes are kept but do not run. Unlocking it starts the full
  // 30 minutes from that moment.
  EXPECT_FALSE(GlobalSaveData::BombBooster.IsInsideUnlimitedTime());
  GlobalSaveData::CheckForBoosterUnlocking();
  EXPECT_EQ(GlobalSaveData::BombBooster.unlimitedTime, TimeManager::GetUtcTime() + 30min);
}

// A life takes 1800 seconds. With 2 lives and 65 minutes elapsed, two lives are gained, 5 minutes
// carry over, and the next one is 25 minutes or 1500 seconds away.
TEST_F(RewardGrantsTest, LivesKeepTheirPhaseUnlessTheyBecomeFull) {
  const struct {
    int Lives;
    // Exactly 1800 seconds give nothing yet; one microsecond more gives a life. A negative value
    // puts the last gain in the future, which is reset to now.
    std::chrono::microseconds Elapsed;
    // Empty means the normal maximum of 5. With 8, ten hours fill 5 lives up to 8 and no further.
    // Eight lives without the premium maximum are left alone, and so is their elapsed time.
    std::optional<int> PremiumMaximum;
    int ExpectedLives, RemainingSeconds;
    std::chrono::microseconds ElapsedAfterwards;
  } cases[] = {{2, 65min, {}, 4, 1500, 5min}, {4, 31min, {}, 5, 0, 0s},
               {2, 1800s, {}, 2, 0, 1800s},   {2, 1800s + 1us, {}, 3, 1800, 1us},
               {2, -10h, {}, 2, 1800, 0s},    {5, 10h, 8, 8, 0, 0s},
               {8, 10h, {}, 8, 0, 10h}};
  // Static, so that the lambda assigned below can read it without a capture. The exchanged
  // function is global state and is put back at the end; the checks in between are EXPECT, which
  // do not leave the test early.
  static std::optional<int> premiumMaximum;
  const auto seasonPass = std::exchange(PlayerHealthRemoteConfigs::PremiumMaxHealth, [] { return premiumMaximum; });
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    premiumMaximum = each.PremiumMaximum;
    PlayerHealthSaveData::SetPlayerHealth(each.Lives);
    // Moves the last gain back instead of waiting, which allows steps as fine as a microsecond.
    PlayerHealthSaveData::PlayerHealthLastGained = TimeManager::GetSystemTime() - each.Elapsed;
    Signals::Get<RequestHealthUpdate>().Dispatch();
    EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), each.ExpectedLives);
    EXPECT_EQ(PlayerHealthManager::RemainingTime(), each.RemainingSeconds);
    EXPECT_EQ(TimeManager::GetSystemTime() - PlayerHealthSaveData::PlayerHealthLastGained, each.ElapsedAfterwards);
  }
  // The last case left 8 lives and no premium maximum, so this check cuts them down to 5.
  Signals::Get<RequestCheckMaxHealth>().Dispatch(DiffReasonAction::journeypass_reset);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5);
  // With nothing left to gain the result is one life's time below zero, not 0, so callers cannot
  // take it for a plain duration.
  EXPECT_EQ(PlayerHealthManager::GetRemainingSecondsToGainAllHealth(), -1800);
  PlayerHealthRemoteConfigs::PremiumMaxHealth = seasonPass;
}

TEST_F(RewardGrantsTest, UnlimitedLivesStackWhileTheyRunAndCanBeReset) {
  const auto boost = [](int minutes) { Signals::Get<RequestUnlimitedHealthBoost>().Dispatch(minutes, Gift, true); };
  const RecordedAnalytics analytics;
  // The second boost is added to the first, 10 + 30 = 40 minutes, and each report carries the
  // minutes that were left before it.
  boost(10);
  boost(30);
  EXPECT_THAT(analytics.Named("diff"), ElementsAre(HasMembers(R"({"item_amount": 10, "last_value": 0})"),
                                                   HasMembers(R"({"item_amount": 30, "last_value": 10})")));
  EXPECT_EQ(PlayerHealthManager::UnlimitedRemainingTime(), 40 * 60);
  // Longer than the 2400 seconds still running. The next boost then counts from now, so 5 minutes
  // are left and the overrun is not deducted.
  Do("away 3000");
  boost(5);
  EXPECT_EQ(PlayerHealthManager::UnlimitedRemainingTime(), 5 * 60);
  boost(-1);
  EXPECT_EQ(PlayerHealthManager::UnlimitedRemainingTime(), 0);
}

// Ends are stored as dates, so setting the clock back could stretch them. For each kind of timed
// possession, the minutes left must survive such a jump unchanged.
TEST_F(RewardGrantsTest, WhatIsOwnedForATimeLastsNoLongerWhenTheClockIsSetBack) {
  const struct {
    const char* Name;
    void (*Gain)(int minutes);
    DateTime (*End)();
  } cases[] = {
      {"lives", [](int minutes) { PlayerHealthSaveData::AddUnlimitedHealthDurationInMinutes(minutes, Gift, true); },
       &PlayerHealthSaveData::UnlimitedHealthDateTime},
      {"a booster", [](int minutes) { GlobalSaveData::BombBooster.AddUnlimitedTime(minutes, Gift, true); },
       [] { return GlobalSaveData::BombBooster.UnlimitedUntil(); }},
      {"double rewards",
       [](int minutes) { DoubleRewardsSaveData::AddDoubleRewardsDurationInMinutes(minutes, Gift, true); },
       &DoubleRewardsSaveData::DoubleRewardsDateTime},
  };
  // A locked booster would hold its minutes back instead of running them.
  GlobalSaveData::BombBooster.isUnlocked = true;
  const DateTime begin = Time::Utc() + std::chrono::hours(1);
  for (const auto& owned : cases) {
    SCOPED_TRACE(owned.Name);
    // The clock is set before End is read, so that End answers for the new time. Rounding to
    // minutes hides the moments the calls themselves take.
    const auto minutesLeftAt = [&](DateTime utc) {
      Time::UseSteppedClock(utc);
      return std::chrono::round<std::chrono::minutes>(owned.End() - utc).count();
    };
    // The 60 minutes are gained 30 days ahead, and the jump back to begin must still leave 60.
    // Twenty minutes later 40 are left, and 5 more make 45. The jump of 3000 days changes nothing;
    // at begin + 30 minutes ten more have passed since the last ordinary reading, so 35 remain.
    Time::UseSteppedClock(begin + std::chrono::days(30));
    owned.Gain(60);
    EXPECT_EQ(minutesLeftAt(begin), 60);
    EXPECT_EQ(minutesLeftAt(begin + std::chrono::minutes(20)), 40);
    owned.Gain(5);
    EXPECT_EQ(minutesLeftAt(begin + std::chrono::minutes(20)), 45);
    EXPECT_EQ(minutesLeftAt(begin - std::chrono::days(3000)), 45) << "the clock has lost its time";
    EXPECT_EQ(minutesLeftAt(begin + std::chrono::minutes(30)), 35);
  }
}

// The boost stays inactive until the menu is shown after the level, and the level that brought it
// does not count as doubled. The next level does.
TEST_F(RewardGrantsTest, ADoubleBoostWonInALevelCountsFromTheNextOn) {
  ASSERT_TRUE(StartLevel());
  Signals::Get<RequestDoubleRewardsBoost>().Dispatch(15, Gift, true);
  EXPECT_FALSE(DoubleRewardsManager::IsDoubleRewardsActive());
  Signals::Get<MenuShownAfterLevelFinished>().Dispatch(true);
  EXPECT_TRUE(DoubleRewardsManager::IsDoubleRewardsActive());
  EXPECT_FALSE(DoubleRewardsManager::WasLastLevelDoubled());
  Signals::Get<RequestChangeGameState>().Dispatch(GameState::Menu);
  ASSERT_TRUE(StartLevel());
  Signals::Get<MenuShownAfterLevelFinished>().Dispatch(true);
  EXPECT_TRUE(DoubleRewardsManager::WasLastLevelDoubled());
}

TEST_F(RewardGrantsTest, DoubleRewardsStackAndObeyTheRemoteSwitch) {
  const auto boost = [](int minutes) { Signals::Get<RequestDoubleRewardsBoost>().Dispatch(minutes, Gift, true); };
  const RecordedAnalytics analytics;
  boost(15);
  EXPECT_TRUE(DoubleRewardsManager::WillShowAnimation());
  // Once the animation is marked complete, a boost that merely extends a running one must not ask
  // for it again.
  DoubleRewardsManager::SetDoubleBoostAnimationComplete();
  boost(30);
  EXPECT_FALSE(DoubleRewardsManager::WillShowAnimation());
  EXPECT_EQ(DoubleRewardsManager::DoubleRewardsRemainingTime(), 45 * 60);
  EXPECT_THAT(analytics.Named("diff"), ElementsAre(HasMembers(R"({"item_id": "double_rewards", "last_value": 0})"),
                                                   HasMembers(R"({"item_amount": 30, "last_value": -15})")));

  // While switched off, a new boost is dropped but the running one is kept. Switching back on
  // therefore shows 45 minutes, not 75.
  DoubleRewardsRemoteSettings::DoubleRewardsIsActive = false;
  boost(30);
  EXPECT_FALSE(DoubleRewardsManager::IsDoubleRewardsActive());
  DoubleRewardsRemoteSettings::DoubleRewardsIsActive = true;
  EXPECT_EQ(DoubleRewardsManager::DoubleRewardsRemainingTime(), 45 * 60);

  boost(-1);
  EXPECT_FALSE(DoubleRewardsManager::IsDoubleRewardsActive());
  // The backend sends the end as text in seconds since the epoch, and it replaces the stored end.
  DoubleRewardsSaveData::UpdateUserDataByBackend({{"doubleBoostTimer", "4102444800"}});
  EXPECT_EQ(DoubleRewardsSaveData::DoubleRewardsDateTime(), DateTime(4102444800s));
}

TEST_F(RewardGrantsTest, DoubleRewardsGrantedOnTheMenuTickUntilOnceAfterTheirEnd) {
  DoubleRewardsSaveData::AddDoubleRewardsDurationInSeconds_Debug(3, Gift, false);
  std::vector<bool> ticks;
  Signals::Get<RequestDoubleRewardsBoostDebug>().Dispatch(0, Gift, false);
  Signals::Get<RequestUpdateDoubleBoost>().AddListener(
      this, [&] { ticks.push_back(DoubleRewardsManager::IsDoubleRewardsActive()); });
  // Outlasts the 3 seconds by far, so ticks that went on after the end would be caught. Exactly
  // one may report an inactive boost: the last one.
  Wait(8);
  // Has to be an ASSERT, because back() on an empty vector is undefined.
  ASSERT_GE(ticks.size(), 3u);
  EXPECT_FALSE(ticks.back());
  EXPECT_EQ(std::count(ticks.begin(), ticks.end(), false), 1);
}

// In the first round the boost starts during the level and is reported after it. In the second it
// only extends one that already runs, so nothing is reported.
TEST_F(RewardGrantsTest, ABoostThatStartsDuringALevelIsReportedAfterThatLevelOnly) {
  for (const bool isFirstLevel : {true, false}) {
    ASSERT_TRUE(StartLevel());
    SaveEventRewardType(EventRewardType::DoubleBoosterTimed, 30, Gift, true);
    Game().ResetAllInGameActions();
    Game().OnLevelFullQuit();
    EXPECT_EQ(DoubleRewardsManager::IsDoubleRewardsJustActivatedFromLevel(), isFirstLevel);
  }
}

}  // namespace
