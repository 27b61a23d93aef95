/*
 * Tests a timed points race between the player and bots, and the small popup that lists rewards.
 * RushRulesTest builds a race in memory, sets the clock or remote settings and asks the manager
 * and the save data for ranks, prizes and openings. RushEventTest plays the race in the running
 * game with taps, signals and restarts, to see what the save brings back. Race state, settings and
 * clock are shared statics, so a test sets them first and then calls the code that reads them.
 */
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "engine/canvas/RectTransform.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "events/rush/RushEventManager.h"
#include "events/rush/RushEventRemoteSettings.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "meta/rewards/DoubleRewardsSaveData.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/util/UserUtils.h"
#include "support/GameTest.h"
#include "support/LiveEventTest.h"
#include "support/RecordedAnalytics.h"
#include "support/ShowsScreen.h"
#include "ui/framework/UIFrame.h"

namespace {

using namespace std::chrono_literals;

// Works on the rules alone, with a bare manager object and a race built in memory. Save data and
// settings are static, so each test must set the values that its result depends on.
class RushRulesTest : public GameTest {
 protected:
  // A race that began on Monday, 2 March 2026, against bots with these head starts.
  static void MakeRace(RushEventState state, std::chrono::minutes joinTime, std::vector<float> starts) {
    std::vector<RushEventRaceBotPlayerInformation> bots(starts.size());
    for (std::size_t i = 0; i < bots.size(); ++i) {
      // The index becomes the bot's type, so the order of the head starts decides which type gets
      // which start.
      bots[i].startPoint = starts[i];
      bots[i].rushEventRaceBotType = static_cast<RushEventRaceBotType>(i);
    }
    RushEventSaveData::isRushEventUnlocked = true;
    // The old race is cleared first, so that nothing of the previous table row leaks into the next
    // one. The new race lasts 3600 seconds from its join time.
    RushRace().ResetData();
    RushRace().Initialize(Monday + joinTime, state, 3600, {}, bots, {});
  }

  // Midnight of a Monday in UTC, so hours added to it can be read as weekdays: 95h is Thursday
  // 23:00 and 96h is Friday.
  static constexpr DateTime Monday = std::chrono::sys_days(2026y / 3 / 2);
  RushEventManager& manager = Object::New("rush").Add<RushEventManager>();
};

// Without points the player shares 0 with two bots and is placed behind both, at rank 5 of 5. With
// 100 points one bot stands at 100 too, so the player comes after 150 and that bot, at rank 3. The
// fraction of the head start 25.6 does not show, as the rows hold whole numbers.
TEST_F(RushRulesTest, BotsGainTheirShareAndThePlayerIsLastAmongEquals) {
  MakeRace(RushEventState::Joined, 0h, {25.6f, 90, 0, 0});
  EXPECT_EQ(RushRace().GetMyPlayerRank(), 5);
  RushRace().IncreaseMyPlayerPoint(100);
  std::vector<int> scores;
  for (const auto& row : manager.GetPlayerDatas()) scores.push_back(row.playerScore);
  EXPECT_EQ(scores, (std::vector{150, 100, 100, 85, 0}));
  EXPECT_EQ(RushRace().GetMyPlayerRank(), 3);

  // 3e9 is above the largest int, 2147483647, and converting such a float directly is undefined in
  // C++. Row 1 holds the second of the two huge scores, so the check covers the limit for the
  // player and for a bot.
  RushRace().rushEventMyPlayerInformation->playerPoint = 3e9f;  // from a damaged save
  RushRace().rushEventBotPlayerInformations.back().startPoint = 3e9f;
  EXPECT_EQ(manager.GetPlayerDatas()[1].playerScore, std::numeric_limits<int>::max());

  // Both results equal blasters times cells divided by four, with a half going to the even number:
  // 3 * 42 / 4 = 31.5 gives 32, and 2 * 45 / 4 = 22.5 gives 22.
  EXPECT_EQ(RushLevelScore::EstimateForRemainingBlasters(3, 42), 32);
  EXPECT_EQ(RushLevelScore::EstimateForRemainingBlasters(2, 45), 22);
}

// The reset hour counts in UTC: at 18:00 UTC the first row stays closed, although it is already
// 23:00 locally. The weekday counts locally: 95h is open at offset 0 but closed at offset 1h,
// where Friday has begun.
TEST_F(RushRulesTest, TriesComeBackByUtcOnLocalEventDays) {
  // A race joined after the day's reset waits for the next one: joined at 20h, it is closed at 42h
  // and open at 43h + 1min, just past 19:00 on Tuesday. A text that is no time falls back to a
  // default between 18:00 and 20:00, and an hour of one digit is accepted.
  const struct {
    const char* resetTime;
    std::chrono::minutes joined, now;
    std::chrono::hours localOffset;
    bool reopens;
  } cases[] = {{"19:00", 12h, 18h, 5h, false},     {"19:00", 12h, 19h + 1min, -8h, true},
               {"19:00", 20h, 42h, 0h, false},     {"19:00", 20h, 43h + 1min, 0h, true},
               {"19:00", 12h, 95h, 0h, true},      {"19:00", 12h, 95h, 1h, false},  // Friday, locally
               {"19:00", 20h, 2h, 0h, false},                                       // the clock was set back
               {"19:00", 12h, 35 * 24h, 0h, true}, {"7:30", 6h, 8h, 0h, true},
               {"soon", 12h, 18h, 0h, false},      {"soon", 12h, 20h, 0h, true}};
  for (const auto& row : cases) {
    SCOPED_TRACE(&row - cases);
    MakeRace(RushEventState::Finished, row.joined, {10});
    // No try is left, so the reset has to give one back before the race can reopen.
    RushEventSaveData::remainingTryCount = 0;
    RushEventRemoteSettings::RushEventResetTime = row.resetTime;
    Time::UseSteppedClock(Monday + row.now, row.localOffset);
    // The check is called directly, so the result does not depend on when the manager would look
    // next.
    manager.CheckForNextRushEvent();
    EXPECT_EQ(RushRace().rushEventState == RushEventState::AvailableForJoining, row.reopens);
  }
}

// WonRaces maps a race id to whether its prize was claimed, and for a race with an id this record
// outranks the observed flag. The third row was not observed but is recorded as claimed, so it has
// no prize; the fourth was observed but has no record, so its prize is still due. Without an id
// the flag decides.
TEST_F(RushRulesTest, AWonRaceHasItsPrizeUntilItIsClaimed) {
  using Races = std::map<std::string, bool>;
  const struct {
    const char* Name;  // older builds saved none
    bool IsObserved;
    Races Won;
    bool HasPrize;
  } cases[] = {{"rush/1", false, {{"rush/1", false}}, true},
               {"rush/1", true, {{"rush/1", true}}, false},
               {"rush/1", false, {{"rush/1", true}}, false},  // the other device's record is older than the claim
               {"rush/1", true, {}, true},                    // it was lost until the other device's points came
               {"", false, {}, true},
               {"", true, {}, false}};
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    MakeRace(RushEventState::Finished, 0h, {10});
    RushRace().IncreaseMyPlayerPoint(100);
    RushRace().claimId = each.Name;
    RushRace().isFinishedStateObservedFromUser = each.IsObserved;
    RushEventSaveData::WonRaces = each.Won;
    // Saving can itself record a win, so it comes after WonRaces is replaced and before the
    // questions. The answers must hold for what a save leaves behind.
    RushEventSaveData::Save();
    EXPECT_EQ(RushRace().CanPlayerGetRewards(), each.HasPrize);
    EXPECT_EQ(RushEventSaveData::FindWaitingPrize(), "") << "it is the present race";
  }
  // The reset leaves no joined player, so the Finished state alone must not count as a win.
  RushRace().ResetData();
  RushRace().rushEventState = RushEventState::Finished;
  EXPECT_FALSE(RushRace().CanPlayerGetRewards()) << "the event days have ended before the player joined";
}

// Saving records a won race, but in a running race the lead can still be lost. The Joined round
// therefore expects no record and the Finished round expects one.
TEST_F(RushRulesTest, ARaceThatARivalCanStillWinIsNotWonBeforeItsEnd) {
  for (const RushEventState state : {RushEventState::Joined, RushEventState::Finished}) {
    MakeRace(state, 0h, {10});
    // The points are scored under the small modifier and saved under the large one. A finished
    // race must keep the win it ended with, even if the setting changes afterwards.
    RushEventRemoteSettings::RushBotPointModifierWinner = 0.5f;
    RushRace().IncreaseMyPlayerPoint(100);
    RushEventRemoteSettings::RushBotPointModifierWinner = 2;
    RushEventSaveData::Save();
    EXPECT_EQ(RushEventSaveData::WonRaces.size(), state == RushEventState::Finished);
  }
}

// Each mode yields a string with one letter for each popup that may open. Mode 2, for example,
// gives JS: the invitation and the success, but not the failure.
TEST_F(RushRulesTest, TheModeDecidesWhichPopupsOpenByThemselves) {
  const char* expected[] = {"", "J", "JS", "JSF", "S", "SF", ""};  // join, success, fail
  for (int mode = 0; mode < 7; ++mode) {
    EventSystemRemoteConfigs::RushEventAutoPopType = mode;
    std::string popups;
    for (const char kind : {'J', 'S', 'F'}) {
      // Against a bot with 10 points, a finished race without player points is lost, and the 100
      // points added for S turn it into a win.
      MakeRace(kind == 'J' ? RushEventState::AvailableForJoining : RushEventState::Finished, 0h, {10});
      if (kind == 'S') RushRace().IncreaseMyPlayerPoint(100);
      if (manager.CanShowAutoPopup()) popups += kind;
    }
    EXPECT_EQ(popups, expected[mode]) << mode;
  }
}

// The two lists are usable only as a pair. A type without an amount, or an entry that is no
// number, discards both and gives all six defaults, instead of paying the readable part.
TEST_F(RushRulesTest, UnusableRewardListsGiveTheDefaultPrize) {
  const auto defaults = RushEventRemoteSettings::Rewards();
  ASSERT_EQ(defaults.size(), 6);
  for (const auto& [types, amounts] : {std::pair{"4,6", "2"}, {"4,x", "2,2"}, {"4", "many"}, {"", ""}}) {
    RushEventRemoteSettings::RushEventRewardType = types;
    RushEventRemoteSettings::RushEventRewardAmount = amounts;
    EXPECT_EQ(RushEventRemoteSettings::Rewards(), defaults) << types;
  }
}

// Runs the race in the whole game, where joining, scoring and claiming pass through popups,
// signals and the save.
class RushEventTest : public LiveEventTest {
 protected:
  // An equal minimum and maximum leave nothing to chance: the bots start with 1 point, so a player
  // who scores nothing loses.
  RushEventTest() {
    for (const char* kind : {"Winner", "Runner", "Boomer"})
      for (const char* end : {"Min", "Max"}) SetRemote(Format("RushBotBaseStartPoint{}{}", kind, end), "1");
  }

  // Ends with the invitation open and the race not yet joined. The name and the flag are saved
  // before the restart so that the restarted game finds them, and the popup then opens by itself.
  bool BeginWithInvitation() {
    if (!BeginAtLevel(30, Day(0))) return false;
    GlobalSaveData::SetUsername("Robin");
    RushEventSaveData::isAutoPopupTutorialShownBefore = true;
    SaveManager::SaveAll();
    return RestartAt(Day(0)) && WaitFor("RushEventPopup");
  }

  // Stands in for one blaster's action: one hit signal per piece, with the flag set on the first,
  // and then the signal that the action is over.
  static void HitWithBlaster(int pieces) {
    for (int i = 0; i < pieces; ++i) Signals::Get<ColorBlasterHitCountIncreased>().Dispatch(1, 1, i == 0, {});
    Signals::Get<ColorBlasterActionFinished>().Dispatch(1);
  }
  // Reads the player's entry without a check, so a race must have been joined.
  static int Points() { return RushRace().rushEventMyPlayerInformation->GetPlayerPoint(); }
};

TEST_F(RushEventTest, FromTheInvitationToAPrizeThatIsPaidOnce) {
  ShowsScreen("RewardMiniPopup");
  ASSERT_TRUE(BeginWithInvitation());
  Do("tap RushEventPopup/tutorial");
  Do("tap RushEventPopup/join");
  // The tap has already asked to join. This second request must not add another hour of unlimited
  // lives, so the time left stays near 3600 seconds and not 7200.
  Signals::Get<RushEventJoinRequested>().Dispatch();
  ASSERT_TRUE(CollectRewardPopup());
  EXPECT_NEAR(PlayerHealthManager::UnlimitedRemainingTime(), 3600, 30);
  ASSERT_TRUE(WaitFor("RushEventPopup"));
  Do("tap row1/prize");
  ASSERT_TRUE(WaitFor("RewardMiniPopup"));
  Do("tap 540 1500");
  Do("tap RushEventPopup/close");

  ASSERT_TRUE(StartLevel());
  // Hits become points when the level is won, so the loss drops these nine.
  HitWithBlaster(9);
  Game().OnLevelFailed(true);
  EXPECT_EQ(Points(), 0);

  ASSERT_TRUE(RestartAt(Day(0) + 10min));
  // The timer runs until the next day, so the 7 hits below are worth 2 * 7 = 14 points.
  DoubleRewardsSaveData::SetDoubleRewardsTimer(Day(1));
  ASSERT_TRUE(StartLevel());
  HitWithBlaster(7);
  Signals::Get<LevelFinished>().Dispatch(true);
  World->Run(0.1);
  EXPECT_EQ(Points(), 14);

  // Recording begins after the level, so it holds the end of the race and the claim, but not the
  // join.
  RecordedAnalytics analytics;
  const int bombs = GlobalSaveData::BombBooster.boosterCount;
  // The one-hour race is over by now. The claim is requested by tap, by signal and once more after
  // a restart, yet it may add one bomb and send one claimed event.
  ASSERT_TRUE(RestartAt(Day(0) + 2h));
  ASSERT_TRUE(WaitFor("RushEventPopup"));
  Do("tap RushEventPopup/claim");
  Signals::Get<RushEventClaimRewards>().Dispatch();
  World->Run(0.1);
  ASSERT_TRUE(RestartAt(Day(0) + 3h));
  Signals::Get<RushEventClaimRewards>().Dispatch();
  EXPECT_EQ(GlobalSaveData::BombBooster.boosterCount, bombs + 1);
  EXPECT_FALSE(EventSystemController::CanShowInMainMenu(ManagerIdentifierName::RushEvent));
  EXPECT_THAT(analytics.Named("event"), testing::ElementsAre(HasMembers(R"({"mission_status": "finished"})"),
                                                             HasMembers(R"({"mission_status": "claimed"})")));
}

TEST_F(RushEventTest, ABlasterLeftOnTheBoardCountsByItsEstimateAndNotAgainWhenItFires) {
  ASSERT_TRUE(BeginAtLevel(30, Day(0)));
  Signals::Get<RushEventJoinRequested>().Dispatch();
  ASSERT_TRUE(CollectRewardPopup());
  Do("tap RushEventPopup/tutorial");
  Do("tap RushEventPopup/close");
  BoosterData& booster = GlobalSaveData::ColorBlasterBooster;
  // The booster is selected before the level starts, so that the level begins with a blaster on
  // the board.
  booster.isUnlocked = booster.isSelected = true;
  booster.boosterCount = 1;
  ASSERT_TRUE(StartLevel());
  World->Run(3);
  ASSERT_EQ(BoardUtils::GetAllColorBlastersCountInBoard(), 1);
  // Taken before the win, while the board still has the cells and the blaster that the estimate is
  // based on. The points must equal it exactly, so the blaster adds nothing more when it goes off
  // in the win.
  const int estimate = RushLevelScore::EstimateForRemainingBlasters(1, BoardUtils::GetActiveBoardCellCount());
  Do("debug win");
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60));
  EXPECT_EQ(Points(), estimate);
}

TEST_F(RushEventTest, ALostRaceEndsWhileThePopupIsOpenAndTheNextDayOffersANewOne) {
  ASSERT_TRUE(BeginWithInvitation());
  Do("key back");
  World->Run(0.5);
  ASSERT_TRUE(IsOpen("RushEventPopup")) << "only the explanation closes";
  Do("tap RushEventPopup/join");
  ASSERT_TRUE(CollectRewardPopup());
  ASSERT_TRUE(WaitFor("RushEventPopup"));
  // The hour of the race passes while the popup is open. The player has no points against bots
  // that started with 1, so the result offers to continue and not to claim.
  Do("away 3600");
  Do("tap RushEventPopup/continue");
  EXPECT_FALSE(EventSystemController::CanShowInMainMenu(ManagerIdentifierName::RushEvent));
  World->Run(0.1);

  // The invitation opens by itself once in a period.
  ASSERT_TRUE(RestartAt(Day(3)));
  World->Run(2);
  EXPECT_TRUE(RushEventManager::Instance()->CanShowInBannerJoinEventPanel());
  EXPECT_FALSE(IsOpen("RushEventPopup"));
  // Day 4 is a Friday, outside the event days. Day 7 is the next Monday, and its new period brings
  // its own invitation.
  ASSERT_TRUE(RestartAt(Day(4)));
  World->Run(0.1);
  EXPECT_FALSE(EventSystemController::CanShowInMainMenu(ManagerIdentifierName::RushEvent));
  ASSERT_TRUE(RestartAt(Day(7)));
  EXPECT_TRUE(WaitFor("RushEventPopup"));
}

// Day 700 is exactly 100 weeks ahead, so it has the same weekday as day 0. Once the clock is right
// again the race may last its usual hour and not 700 days: it is active at day 0 and over two
// hours later.
TEST_F(RushEventTest, ARaceThatBeganWhenTheClockWasAheadDelaysNoOther) {
  ASSERT_TRUE(BeginAtLevel(30, Day(700)));
  ASSERT_TRUE(RestartAt(Day(700)));
  RushEventSaveData::remainingTryCount = 1;
  Signals::Get<RushEventJoinRequested>().Dispatch();
  SaveManager::SaveAll();
  ASSERT_TRUE(RestartAt(Day(0)));
  EXPECT_TRUE(RushEventManager::IsRushEventActive());
  ASSERT_TRUE(RestartAt(Day(0) + 2h));
  EXPECT_FALSE(RushEventManager::IsRushEventActive());
  RushRace().isFinishedStateObservedFromUser = true;
  SaveManager::SaveAll();
  ASSERT_TRUE(RestartAt(Day(2)));
  EXPECT_EQ(RushRace().rushEventState, RushEventState::AvailableForJoining);
}

// The end of a running race follows the present setting, counted from the join, and so do the
// unlimited lives that came with it.
TEST_F(RushEventTest, AMistypedDurationIsCorrectedForTheRaceThatRunsAndItsLives) {
  SetRemote("RushEventDurationSeconds", "2147483647");
  ASSERT_TRUE(BeginWithInvitation());
  // These 30 minutes of lives do not come from the race, so they must survive when the race's
  // share is corrected.
  Signals::Get<RequestUnlimitedHealthBoost>().Dispatch(
      30, DiffInfo{DiffReason::daily_reward, DiffReasonAction::free_claim}, true);
  Signals::Get<RushEventJoinRequested>().Dispatch();
  SaveManager::SaveAll();
  ASSERT_TRUE(RestartAt(Day(1)));
  EXPECT_TRUE(RushEventManager::IsRushEventActive());

  SetRemote("RushEventDurationSeconds", "90000");  // a day and an hour
  // The second round loads what the first has corrected and saved. A correction applied twice
  // would change the lives again. At this time 24 h 10 min of the 25 hours have passed, so 50
  // minutes remain, or 50 + 30 = 80 for the lives.
  for (int start = 0; start < 2; ++start) {
    ASSERT_TRUE(RestartAt(Day(1) + 10min));
    EXPECT_NEAR(static_cast<double>(RushRace().GetRemainingTimeForRushEvent() / 1s), 50 * 60, 60);
    EXPECT_NEAR(PlayerHealthManager::UnlimitedRemainingTime(), 80 * 60, 60) << "with those from before";
    SaveManager::SaveAll();
  }
  // With one hour the race ended on the day before, and so did the lives, even with their 30 extra
  // minutes.
  SetRemote("RushEventDurationSeconds", "3600");
  ASSERT_TRUE(RestartAt(Day(1) + 20min));
  EXPECT_FALSE(RushEventManager::IsRushEventActive());
  EXPECT_EQ(PlayerHealthManager::UnlimitedRemainingTime(), 0);
}

// The popup's play button leads back to the level start, where the banner opens the popup again.
// Closing it must leave the confirm button within reach, so that the level can begin.
TEST_F(RushEventTest, TheLevelStartBannerJoinsTheRaceAndLeadsToItsPopupAndBack) {
  ASSERT_TRUE(BeginWithInvitation());
  Do("tap RushEventPopup/tutorial");
  Do("tap RushEventPopup/close");
  Do("tap MenuPanel/play");
  Do("tap join/frame/button");
  ASSERT_TRUE(CollectRewardPopup());
  Do("tap RushEventPopup/play");
  Do("tap banner/leaderboard");
  Do("tap RushEventPopup/close");
  Do("tap confirm");
  EXPECT_TRUE(WaitForTurn());
  EXPECT_TRUE(RushEventManager::IsRushEventActive());
}

TEST_F(RushEventTest, AnAdministratorCanScoreAndWinFromThePopup) {
  ASSERT_TRUE(BeginWithInvitation());
  Do("tap RushEventPopup/tutorial");
  Do("tap RushEventPopup/join");
  // Set before the join reward is collected, so that the race view that follows already finds an
  // administrator.
  RemoteConfigs::AdminUserIds = UserUtils::UserId();
  ASSERT_TRUE(CollectRewardPopup());
  Do("tap race/addScore");
  EXPECT_EQ(Points(), 100);
  Do("tap race/win");
  Do("tap result/claim");
  EXPECT_TRUE(CollectRewardPopup());
}

class RewardMiniPopupTest : public LiveEventTest {};

// Zero rewards open nothing and nine are cut to seven. The edge lies near the right side, or near
// the left for four rewards, so a bubble centred on it would leave the screen if it were not
// pushed back.
TEST_F(RewardMiniPopupTest, ShowsOneToSevenRewardsAndStaysOnTheScreen) {
  ASSERT_TRUE(BeginAtLevel(5, Day(5)));
  for (const std::size_t count : {3, 1, 9, 4, 0}) {
    SCOPED_TRACE(count);
    const Vec3 edge = UIFrameHelper::GetUICameraToWorldPosition({count == 4 ? 100.0f : 980.0f, 960});
    Signals::Get<RequestShowRewardMiniPopup>().Dispatch(std::make_shared<RewardMiniPopupProperties>(
        nullptr, edge.x, edge.y, std::vector(count, EventTypeAmount{EventRewardType::DoubleBoosterTimed, 3600}),
        count == 4, count == 3 ? "Finish first" : "", 0.8f));
    World->Run(0.6);
    ASSERT_EQ(IsOpen("RewardMiniPopup"), count > 0);
    if (count == 0) continue;
    const Object& popup = UIFrameHelper::UIFrame->FindScreen("RewardMiniPopup")->GetObject();
    const auto items = popup.GetAllInChildren<BaseRewardAnimationUIItem>();
    ASSERT_EQ(items.size(), std::min<std::size_t>(count, 7));
    // The amount is given as 3600 seconds and shown as 60 minutes.
    EXPECT_EQ(items[0]->Amount(), 60);
    for (const Vec3 corner : popup.Find("container/tip/bubble")->GetRect().WorldCorners()) {
      const Vec2 point = UIFrameHelper::GetWorldToScreenPointUICamera(corner);
      // 540 plus or minus 541 means from -1 to 1081: the width of 1080 with one pixel of tolerance
      // on each side.
      EXPECT_NEAR(point.x, 540, 541);
      // The flag passed for four rewards puts the bubble below the edge; the other counts have it
      // above.
      EXPECT_EQ(corner.y < edge.y, count == 4);
    }
    Do("tap 540 1500");
  }
}

}  // namespace
