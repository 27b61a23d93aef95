/*
 * Plays the badge race from joining to the payment of the reward, with a clock that can be moved
 * and a backend that can be told to fail, to answer late or to end the race. JoinAt brings a
 * player into a race, Finish reports levels, and Fetch asks the backend for the ranking, after
 * which the tests compare the status, the badges and the gold. The answers need time to arrive, so
 * requests are followed by some seconds of World->Run. Races here begin 14 days apart, on days 4,
 * 18, 32 and 46, and end three days later.
 */
#include "events/races/BadgeRaceEventManager.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "sdk/core/util/UserUtils.h"
#include "support/LiveEventTest.h"
#include "support/ShowsScreen.h"

using BadgeRace = BadgeRaceEventManager;
using BadgeStatus = BadgeRaceEventUserStatus;

namespace {

// Races run from Friday to Sunday, every second week.
class BadgeRaceTest : public LiveEventTest {
 protected:
  BadgeRaceTest() {
    // Their popups would open by themselves.
    for (const char* event : {"SevenStreak", "Rush"}) SetRemote(Format("{}EventUnlockLevel", event), "9999");
    SetRemote("MultiBundleOfferActive", "false");
  }

  static BadgeRace& Race() { return *BadgeRace::Instance(); }
  static BadgeStatus State() { return Race().BadgeRaceEventInformation().userStatus; }
  // The status is read after three seconds, as the signal only starts the request.
  BadgeStatus Fetch() {
    Signals::Get<RequestFetchBadgeRaceEventLeaderboard>().Dispatch();
    World->Run(3);
    return State();
  }
  // Gives -1 when the player is missing from the ranking, so comparing with a real count also
  // proves that the player is listed.
  static int Badges() {
    for (const BadgeRaceEventUser& user : Race().BadgeRaceEventInformation().Users())
      if (user.userID == UserUtils::UserId()) return user.badge;
    return -1;
  }
  // Reports all the levels without a frame between them, then gives the requests three seconds
  // together.
  void Finish(bool isSuccess, int count = 1) {
    for (; count > 0; --count) Signals::Get<LevelFinished>().Dispatch(isSuccess);
    World->Run(3);
  }
  static void SkipTo(DateTime utc) {
    Engine::SkipSteppedClock(std::chrono::duration<double>(utc - Time::Utc()).count());
  }
  // Joining is triggered by the call that comes before the menu's rewards, and the level has to be
  // set by then. The result is false if the restart fails or the player hasn't joined after five
  // seconds.
  bool JoinAt(DateTime utc, std::chrono::hours localOffset = {}) {
    if (!RestartLiveAt(utc, localOffset)) return false;
    Do("debug level 26");
    World->Run(10);
    Race().OperateBeforeMenuRewardsShowing();
    World->Run(5);
    return State() == BadgeStatus::joined;
  }
};

TEST_F(BadgeRaceTest, FromTheAutomaticJoinToTheReward) {
  ASSERT_TRUE(JoinAt(Day(4)));
  EXPECT_EQ(Badges(), 1) << "the level before joining is the first win";

  // A row of wins earns 2, 4, 6, 10 and again 10 badges, which makes 33 with the first one. Two of
  // the requests fail on the way, and the count must not suffer. The lost level starts the row
  // again, so the next win earns 1.
  int total = 1;
  for (const int gain : {2, 4, 6, 10, 10}) {
    if (gain == 4) Do("debug server answer badgeRaceAction/setBadge lost");
    if (gain == 6) Do("debug server answer badgeRaceAction/setBadge 503");
    Finish(true);
    EXPECT_EQ(Badges(), total += gain);
  }
  Finish(false);
  Finish(true);
  EXPECT_EQ(Badges(), total += 1);
  // Goes to the backend directly, past the race's manager, which learns of the 5 badges from the
  // next Fetch.
  MarketingSDK::BackendServiceManager().SendQuery(
      "mutation($badge: Int) { badgeRaceAction(action: \"setBadge\", badge: $badge) }", {{"badge", 5}}, 8, {});
  World->Run(1);
  Fetch();
  EXPECT_EQ(Badges(), total += 5) << "another device has earned badges, too";
  // The many wins are reported at once; fetching afterwards must neither lose nor repeat a badge.
  Finish(true, 30);
  total = Badges();
  Fetch();
  EXPECT_EQ(Badges(), total);

  Do("debug server end badge_race");
  ASSERT_EQ(Fetch(), BadgeStatus::rewarded);
  EXPECT_EQ(Badges(), total) << "the server has counted each badge once";
  EXPECT_EQ(Race().GetMyPlayerRank(), 1);
  EXPECT_TRUE(Race().IsPlayerRewarded());
  std::vector<ClaimAnswer> claims;
  // The first claim fails with the 503 and gives no value, so the player may try again. The second
  // is paid, and the third is refused because the reward is gone.
  Do("debug server answer badgeRaceAction/getReward 503");
  for (int i = 0; i < 3; ++i) {
    Race().GetReward({this, [&](ClaimAnswer isPaid) { claims.push_back(isPaid); }});
    World->Run(3);
  }
  EXPECT_THAT(claims, testing::ElementsAre(std::nullopt, true, false)) << "only an answer is a refusal";
}

TEST_F(BadgeRaceTest, AnAnswerFromBeforeJoiningIsTooOld) {
  ASSERT_TRUE(RestartLiveAt(Day(4)));
  Do("debug level 26");
  World->Run(10);
  Do("debug server answer badgeRaceAction/leaderboard late 4");
  // Asked before joining and answered after it, this ranking still shows a player outside the
  // race. It must not undo the join.
  Signals::Get<RequestFetchBadgeRaceEventLeaderboard>().Dispatch();
  Race().OperateBeforeMenuRewardsShowing();
  World->Run(6);
  EXPECT_EQ(State(), BadgeStatus::joined);
}

TEST_F(BadgeRaceTest, MistypedLivesAreCorrected) {
  // The largest 32-bit number of seconds is about 68 years, hence the check for more than 60.
  SetRemote("BadgeRaceUnlimitedHealthDurationSeconds", "2147483647");
  ASSERT_TRUE(JoinAt(Day(4)));
  ASSERT_TRUE(BeginLiveAt(Day(4, std::chrono::hours(13))));
  ASSERT_TRUE(CollectRewardPopup());
  const auto left = [] { return PlayerHealthSaveData::UnlimitedHealthDateTime() - Time::Utc(); };
  EXPECT_GT(left(), std::chrono::years(60));
  SaveManager::SaveAll();
  SetRemote("BadgeRaceUnlimitedHealthDurationSeconds", "1800");
  // Ten minutes after the reward was collected, the corrected 1800 seconds leave about 20 minutes;
  // the bounds allow for the time that the test itself takes.
  ASSERT_TRUE(BeginLiveAt(Day(4, std::chrono::minutes(13 * 60 + 10))));
  EXPECT_LT(left(), std::chrono::minutes(21));
  EXPECT_GT(left(), std::chrono::minutes(18));
}

// Goes the way of a real player, through buttons and popups, and restarts the game between joining
// and its reward, which must still be paid.
TEST_F(BadgeRaceTest, ThePlayerIsLedIntoTheRaceAndOutWithAReward) {
  ShowsScreen("BadgeRaceEventPopup");
  ShowsScreen("BadgeRaceEventInfoPopup");
  ASSERT_TRUE(RestartLiveAt(Day(4)));
  Do("debug level 26");
  World->Run(10);
  ASSERT_EQ(Fetch(), BadgeStatus::notjoined);
  Do("tap BadgeRaceButton");
  ASSERT_TRUE(WaitFor("BadgeRaceEventInfoPopup"));
  Do("tap BadgeRaceEventInfoPopup/close");

  ASSERT_TRUE(WinLevel());
  ASSERT_TRUE(World->RunUntil([] { return State() == BadgeStatus::joined; }, 10));
  ASSERT_TRUE(RestartLiveAt(Day(4, std::chrono::hours(13)))) << "killed before the reward for joining";
  ASSERT_TRUE(CollectRewardPopup());
  EXPECT_GT(PlayerHealthSaveData::UnlimitedHealthDateTime(), Time::Utc() + std::chrono::minutes(28));
  ASSERT_TRUE(WaitFor("BadgeRaceEventPopup"));
  Do("tap BadgeRaceEventPopup/close");
  Finish(true, 40);

  SaveManager::SaveAll();
  // One minute before the end, so that the 130 seconds below carry the open ranking past it.
  ASSERT_TRUE(RestartLiveAt(Day(7, std::chrono::minutes(-1))));
  // Each pass collects the reward of the race before and then plays the next one up to its last
  // minute: the first pass is paid for day 4, the second for day 18.
  for (const int nextRace : {18, 32}) {
    World->Run(10);
    Do("tap BadgeRaceButton");
    ASSERT_TRUE(WaitFor("BadgeRaceEventPopup"));
    World->Run(130);  // the race ends while the ranking is open
    const int gold = GlobalSaveData::_playerGold;
    Do("tap BadgeRaceEventPopup/collect");
    ASSERT_TRUE(CollectRewardPopup());
    EXPECT_EQ(GlobalSaveData::_playerGold, gold + 1500);
    World->Run(5);
    // Once paid, the race has to leave the main menu until the next one begins.
    EXPECT_FALSE(Race().CanShowInMainMenu(EventButtonShowType::Normal));

    SkipTo(Day(nextRace));
    World->Run(70);
    Race().OperateBeforeMenuRewardsShowing();
    World->Run(5);
    Finish(true, 40);
    SkipTo(Day(nextRace + 3, std::chrono::minutes(-1)));
  }
}

TEST_F(BadgeRaceTest, AWinInTheLastSecondCounts) {
  const DateTime end = Day(7, std::chrono::minutes(0));
  ASSERT_TRUE(JoinAt(end - std::chrono::minutes(1)));
  // Leaves less than 700 milliseconds for the win. Finish then runs for three seconds, so the
  // ranking is fetched after the end and must still hold 1 + 2 badges.
  ASSERT_TRUE(World->RunUntil([end] { return Time::Utc() > end - std::chrono::milliseconds(700); }, 60));
  Finish(true);
  ASSERT_EQ(Fetch(), BadgeStatus::notjoined);
  EXPECT_EQ(Badges(), 1 + 2);
}

TEST_F(BadgeRaceTest, TheRibbonKeepsItsNumberWhenItWasInterrupted) {
  ASSERT_TRUE(JoinAt(Day(4)));
  const auto canvases = Engine::Objects::Current().Root().GetAllInChildren<Engine::Canvas>(true);
  const auto button =
      std::ranges::find_if(canvases, [](auto* canvas) { return canvas->GetObject().Name() == "BadgeRaceButton"; });
  const Transform& number = (*button)->GetObject().Find("ribbon/label")->GetTransform();
  const auto show = [this](float seconds) {
    Signals::Get<RequestShowBadgeRaceButtonMultiplierAnim>().Dispatch(true, 1, {});
    World->Run(seconds);
  };
  // Stops while the number is shrunk. The second call starts over from there, and the number must
  // return to its full size instead of keeping the small one.
  show(0.85f);
  ASSERT_LT(number.LocalScale().x, 0.5f) << "the number is about to change";
  show(1.3f);
  EXPECT_EQ(number.LocalScale().x, 1);
}

// Its result can be looked at for days, and the backend lets nobody join it.
TEST_F(BadgeRaceTest, ARaceThatIsOverKeepsNobodyFromPlayingOn) {
  // Keeps the other events out, so that nothing but the finished race could hold the player up.
  for (const char* event : {"LevelRace", "Winstreak", "TeamProgressive", "TeamBattle"})
    SetRemote(Format("{}UnlockLevel", event), "9999");
  ASSERT_TRUE(JoinAt(Day(4)));
  SaveManager::SaveAll();
  ASSERT_TRUE(RestartLiveAt(Day(7)));
  ASSERT_EQ(Fetch(), BadgeStatus::notjoined);
  // The status alone would look like a race never entered, but a result is still waiting to be
  // shown.
  ASSERT_TRUE(Race().IsRaceFinishedNotRewardAndResultNotShown());
  ASSERT_TRUE(WinLevel());
  ASSERT_TRUE(WaitFor("MenuPanel"));
  EXPECT_TRUE(MenuRewardsManager::IsShowingAnyRewards());
  EXPECT_TRUE(TapIntoLevel());
}

TEST_F(BadgeRaceTest, ARaceIsPaidOnceWhateverTheClockDoes) {
  using namespace std::chrono_literals;
  // Each case has a race of its own, as they all run in one test. The offsets are those of local
  // time before and after the change; the third case also sets the clock back by ten hours.
  const ClockCase cases[] = {{"over midnight", Day(4), Day(7, 0min), 0h, 0h, 0h, false, false},
                             {"summer time begins", Day(18), Day(21, 0min), -5h, -4h, 0h, false, false},
                             {"the clock is set back", Day(32), Day(35, 0min), 1h, 1h, -10h, false, true},
                             {"closed at the end", Day(46), Day(49, 0min), 1h, 2h, 0h, true, false}};
  for (const ClockCase& each : cases) {
    SCOPED_TRACE(each.Name);
    ASSERT_TRUE(JoinAt(each.Joined, each.Offset));
    Finish(true, 40);
    // The clock changes in the middle of the race, and the win after it belongs to the total that
    // must survive the end.
    Time::UseSteppedClock(Time::Utc() + each.ClockChange, each.LaterOffset);
    Finish(true);
    const int badges = Badges();
    PassTheEnd(each);
    EXPECT_EQ(State(), BadgeStatus::rewarded);
    EXPECT_EQ(Badges(), badges);
    // 1500 is the gold of a single reward, so a second payment would show up here.
    EXPECT_EQ(ClaimAfterTheEnd(each, "badgeRaceAction/getReward", "BadgeRaceEventPopup",
                               [] { Signals::Get<RequestShowBadgeRaceEventPopup>().Dispatch(); }),
              1500);
    EXPECT_FALSE(Race().IsRaceFinishedNotRewardAndResultNotShown());
    // Saves the payment before the next case restarts the game.
    SaveManager::SaveAll();
  }
}

}  // namespace
