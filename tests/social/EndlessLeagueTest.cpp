/*
 * Plays the endless league through its seasons: joining, sending points, the end, the reward and
 * the next season. Some tests run against the server started by RestartLiveAt(), others against a
 * FakeBackend whose answers are written by hand, mostly with Season(). Points first wait in the
 * saved WaitingScore and leave it once they are counted or their season is over, so the tests
 * compare this field with the score on the server. Time passes just through World->Run(),
 * RunUntil() or a jump of the stepped clock, and what must outlast a restart has to be saved
 * before it.
 */
#include "board/level/LevelManager.h"
#include "engine/frame/SteppedClock.h"
#include "engine/objects/Objects.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "support/FakeBackend.h"
#include "support/LiveEventTest.h"
#include "support/ShowsScreen.h"
#include "ui/menu/home/MainMenuLeagueButton.h"
#include "ui/menu/home/MainMenuPlayButton.h"

using League = EndlessLeagueManager;
using SavedLeague = EndlessLeagueSaveData;
using Game::EventSystem::ProgressiveEvent::EventRewardType;
using testing::ElementsAre;

namespace {

// The game of a player who has won every level.
class EndlessLeagueTest : public LiveEventTest {
 protected:
  EndlessLeagueTest() { LocalRemoteConfigPlatform::Overrides.erase("LevelOrder"); }  // the league follows 650 levels
  // For tests with a FakeBackend, whose answer has to be set before this call because the fetch
  // happens in here. Level 651 is the first one past the 650 that the league follows.
  bool BeginLeague(DateTime utc) {
    if (!RestartAt(utc)) return false;
    Do("debug level 651");
    League::FetchLeaderboardData(8);
    World->Run(15);
    return true;
  }
  // The counterpart of BeginLeague() for the live server. The first run gives the game time to
  // start before the league is fetched, the second gives the answer time to arrive.
  bool JoinLiveAt(DateTime utc, std::chrono::hours localOffset = {}) {
    if (!RestartLiveAt(utc, localOffset)) return false;
    Do("debug level 651");
    World->Run(10);
    League::FetchLeaderboardData(8);
    World->Run(10);
    return true;
  }
  // An answer of the server with 5000 seconds left, a number on which the clock jumps in the tests
  // below rely. `rest` is pasted in before the closing brace and therefore has to begin with a
  // comma.
  static std::string Season(int season, const std::string& userStatus, const std::string& rest = "") {
    return Format(R"({"statusCode": 0, "seasonID": {}, "userStatus": "{}", "leagueRemainingTime": 5000{}})", season,
                  userStatus, rest);
  }
};

TEST_F(EndlessLeagueTest, TheSeasonsOfAPlayerOnTheServerThatPlayersHave) {
  ASSERT_TRUE(JoinLiveAt(Day(0)));
  ASSERT_TRUE(World->RunUntil([] { return League::IsInEndlessLeague(); }, 20));
  EXPECT_EQ(League::GetLatestEndlessLeaguePlayerDatas().size(), 30u);
  EXPECT_EQ(League::GetMyScore(), 0);

  for (int level = 0; level < 400; ++level) League::SendScore();
  EXPECT_EQ(League::GetMyScore(), 400) << "points that were not sent yet count";
  // Sending moves the points from the waiting ones to the counted ones. The total stays 400
  // throughout; it would be 800 if they were in both for a time, and 0 if they were in neither.
  World->Run(10);
  EXPECT_EQ(SavedLeague::WaitingScore, 0);
  EXPECT_EQ(League::GetMyScore(), 400);
  EXPECT_EQ(League::GetMyRank(), 1);

  Do("debug server end endless_league");
  // The season ended on the server alone; the game learns of it through this fetch.
  League::FetchLeaderboardData(8);
  World->Run(5);
  ASSERT_TRUE(League::IsLeagueFinishedAndRewarded());
  EXPECT_TRUE(League::ShouldForceShowEndlessLeagueLeaderboardPopup());
  ASSERT_TRUE(League::GetPreviousEndlessLeagueData());
  EXPECT_EQ(League::GetPreviousEndlessLeagueData()->leagueScoreList.front().score, 400);
  EXPECT_EQ(League::GetMyReward().EventRewardType, EventRewardType::Gold);

  std::vector<ClaimAnswer> claims;
  const Tracked owner;
  // The 503 meets just the first of the three requests. That one ends without a verdict, the
  // second is paid, and the third is refused because the reward is gone.
  Do("debug server answer endlessLeagueAction/getReward 503");
  for (int i = 0; i < 3; ++i) {
    League::GetReward({&owner, [&](ClaimAnswer isPaid) { claims.push_back(isPaid); }});
    World->Run(3);
  }
  EXPECT_THAT(claims, ElementsAre(std::nullopt, true, false)) << "only an answer is a refusal";
  League::FetchLeaderboardData(8);
  World->Run(5);
  EXPECT_FALSE(League::ShouldForceShowEndlessLeagueLeaderboardPopup()) << "the next season has begun";
  EXPECT_EQ(League::GetMyScore(), 0);
}

TEST_F(EndlessLeagueTest, PointsCountOnceWhateverHappensToTheirAnswer) {
  ASSERT_TRUE(JoinLiveAt(Day(0)));
  // Reads the player's own row as the server last reported it, without the waiting points that
  // GetMyScore() adds. -1 means that the player has no row.
  const auto counted = [] {
    for (const EndlessLeaguePlayerData& player : League::GetEndlessLeagueData()->leagueScoreList)
      if (player.IsPlayer()) return player.CountedScore();
    return -1;
  };
  int points = 0;
  // Each fault leaves the game unsure whether its point arrived. Sending it again blindly could
  // count it twice, and giving it up could lose it, so the score must rise by exactly 1 each time.
  for (const char* fault : {"lost", "503", "cut"}) {
    Do(Format("debug server answer endlessLeagueAction/setScore {}", fault));
    League::SendScore();
    World->Run(25);
    EXPECT_EQ(counted(), ++points) << fault;
    EXPECT_EQ(SavedLeague::WaitingScore, 0) << fault;
  }
  Do("debug server answer endlessLeagueAction/setScore late 5");
  League::SendScore();
  World->Run(1);
  // Saved after one second, while the answer is still under way, so the point is on disk as
  // waiting. The next start has to find out whether it was counted: the score goes from 3 to 4,
  // not to 5.
  SaveManager::SaveAll();
  ASSERT_TRUE(RestartLiveAt(Day(1)));
  World->Run(25);
  EXPECT_EQ(counted(), ++points) << "the game was closed before the answer";
  EXPECT_EQ(SavedLeague::WaitingScore, 0);
}

TEST_F(EndlessLeagueTest, FromTheLastLevelToTheRewardOfASeason) {
  ShowsScreen("EndlessLeague_EnterPopUp");
  ShowsScreen("EndlessLeagueInfoPopup");
  ShowsScreen("EndlessLeagueLeaderboardPopup");
  for (const char* event : {"SevenStreak", "Rush"})
    SetRemote(Format("{}EventUnlockLevel", event), "9999");  // they open popups
  ASSERT_TRUE(RestartLiveAt(Day(0)));
  // The last level before the league: winning it is what opens the league for this player.
  Do("debug level 650");
  World->Run(10);
  ASSERT_TRUE(WinLevel());
  World->Run(10);
  SaveManager::SaveAll();
  ASSERT_TRUE(RestartLiveAt(Day(0, std::chrono::hours(15))));
  Do("debug stars 0");  // the town comes first
  World->Run(10);

  Do("tap MenuPanel/play");
  ASSERT_TRUE(WaitFor("EndlessLeague_EnterPopUp"));
  Do("tap EndlessLeague_EnterPopUp/confirm");
  ASSERT_TRUE(WaitFor("EndlessLeagueInfoPopup"));
  Do("tap EndlessLeagueInfoPopup/confirm");
  Do("tap confirm");
  ASSERT_TRUE(WaitForTurn());
  Do("debug win");
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60) && LeaveSuccessPanel());
  EXPECT_GE(League::GetMyScore(), 1);
  EXPECT_EQ(GlobalSaveData::_endlessLeagueLevelIndex, 2);

  // Enough points for the first place, on which the 3000 gold below depend.
  for (int level = 0; level < 400; ++level) League::SendScore();
  World->Run(5);
  SaveManager::SaveAll();
  // One minute before the season ends. The 150 seconds with the ranking open go well past
  // midnight, so the open popup itself has to switch to the result.
  ASSERT_TRUE(RestartLiveAt(Day(7, std::chrono::minutes(-1))));
  Do("tap MenuPanel/rank");
  ASSERT_TRUE(WaitFor("EndlessLeagueLeaderboardPopup"));
  World->Run(150);  // the season ends while the ranking is open
  // Read right before the tap, so that gold earned earlier in this test does not enter the
  // difference.
  const int gold = GlobalSaveData::_playerGold;
  Do("tap EndlessLeagueLeaderboardPopup/collect");
  ASSERT_TRUE(CollectRewardPopup());
  EXPECT_EQ(GlobalSaveData::_playerGold, gold + 3000);
  World->Run(5);
  Do("tap MenuPanel/play");
  EXPECT_TRUE(WaitFor("EndlessLeague_EnterPopUp")) << "the next season";
}

TEST_F(EndlessLeagueTest, TheHomePageDoesNotGoOnWithASeasonThatIsOver) {
  for (const char* event : {"SevenStreak", "Rush"}) SetRemote(Format("{}EventUnlockLevel", event), "9999");
  ASSERT_TRUE(JoinLiveAt(Day(0)));
  // Together with the round this makes the home page show a season in progress; both are saved
  // because the restart reads them back.
  SavedLeague::IsEndlessLeagueMetaSceneEntered = true;
  GlobalSaveData::_endlessLeagueLevelIndex = 3;  // a hard round
  SaveManager::SaveAll();
  ASSERT_TRUE(RestartLiveAt(Day(7, std::chrono::minutes(-1))));
  const MainMenuPlayButton* button = nullptr;
  // Looks the button up at each call, since a restart builds the home page anew. It takes the last
  // one found and needs the home page to be open.
  const auto shown = [&] {
    for (const auto* each : Engine::Objects::Current().Root().GetAllInChildren<MainMenuPlayButton>()) button = each;
    return button->playButtonLevelText->text + (button->difficultyPlate->GetObject().IsActive() ? ", hard" : "");
  };
  const auto rank = [] {
    const auto buttons = Engine::Objects::Current().Root().GetAllInChildren<MainMenuLeagueButton>();
    return buttons.back()->endlessLeagueRankText->text;
  };
  Do("debug stars 0");  // the town comes first
  World->Run(5);
  EXPECT_EQ(shown(), "Round 3, hard");
  const std::string thirdLevel = LevelManager::Instance()->GetLevelIdForEndless();
  EXPECT_EQ(rank(), Format("Rank: {}", League::GetMyRank()));
  // The restart was one minute before the end, and 5 + 65 seconds have now run, so the season has
  // been over for about 10 seconds.
  World->Run(65);
  EXPECT_EQ(shown(), "Knot League");
  EXPECT_EQ(rank(), "Rank");
  Do("tap MenuPanel/play");
  ASSERT_TRUE(WaitFor("EndlessLeagueLeaderboardPopup"));
  Do("tap EndlessLeagueLeaderboardPopup/newLeague");
  World->Run(5);
  EXPECT_EQ(shown(), "Round 1");
  EXPECT_EQ(rank(), Format("Rank: {}", League::GetMyRank()));
  // The same round as when `thirdLevel` was read, so a different level can come just from the new
  // season.
  GlobalSaveData::_endlessLeagueLevelIndex = 3;
  EXPECT_NE(LevelManager::Instance()->GetLevelIdForEndless(), thirdLevel) << "each season has its own order";
}

// Seasons end on Monday, at midnight UTC.
TEST_F(EndlessLeagueTest, ASeasonIsPaidOnceWhateverTheClockDoes) {
  using namespace std::chrono_literals;
  // Each row joins before another Monday and goes past it. Two of them change the offset from UTC,
  // one sets the clock back by 30 hours, and one has the game closed at the end. The rows share
  // one saved game, so they must stay in the order of their days.
  const ClockCase cases[] = {{"over midnight", Day(6, 23h + 50min), Day(7, 0min), 0h, 0h, 0h, false, false},
                             {"summer time begins", Day(13, 6h), Day(14, 0min), -5h, -4h, 0h, false, false},
                             {"the clock is set back", Day(18), Day(21, 0min), 1h, 1h, -30h, false, true},
                             {"closed at the end", Day(25), Day(28, 0min), 1h, 2h, 0h, true, false}};
  for (const ClockCase& each : cases) {
    SCOPED_TRACE(each.Name);
    ASSERT_TRUE(JoinLiveAt(each.Joined, each.Offset));
    ASSERT_TRUE(League::IsInEndlessLeague());
    for (int level = 0; level < 400; ++level) League::SendScore();
    World->Run(10);
    // Changes the clock after the points have been counted and before the end, so the game has to
    // notice the end although its earlier times no longer fit.
    Time::UseSteppedClock(Time::Utc() + each.ClockChange, each.LaterOffset);
    PassTheEnd(each);
    EXPECT_EQ(ClaimAfterTheEnd(each, "endlessLeagueAction/getReward", "EndlessLeagueLeaderboardPopup",
                               [] { Signals::Get<RequestShowEndlessLeagueLeaderboardPopup>().Dispatch(); }),
              3000);
    EXPECT_FALSE(League::ShouldForceShowEndlessLeagueLeaderboardPopup());
    EXPECT_EQ(League::GetMyScore(), 0);
    SaveManager::SaveAll();
  }
}

TEST_F(EndlessLeagueTest, TheResultIsAskedForUntilItArrives) {
  FakeBackend backend;
  backend.Answer("endlessLeagueAction", Season(4, "joined"));
  ASSERT_TRUE(BeginLeague(Day(0)));
  backend.Answer("endlessLeagueAction", "");
  // Uses up the 5000 seconds that the season had left, while the server gives nothing readable.
  Engine::SkipSteppedClock(5000);
  World->Run(10);
  EXPECT_TRUE(League::IsResultMissing());
  backend.Answer("endlessLeagueAction", Season(5, "rewarded"));
  // No fetch is requested here: the game has to ask again by itself within this minute.
  World->Run(60);
  EXPECT_FALSE(League::IsResultMissing());
  EXPECT_TRUE(League::IsLeagueFinishedAndRewarded());
}

TEST_F(EndlessLeagueTest, EachPointIsSentUntilItIsCountedOrItsSeasonIsOver) {
  FakeBackend backend;
  // What the server does with one push of points: the answer it gives, where null means that none
  // arrives, and whether it has added the points. The two are independent, as a counted push can
  // lose its answer.
  struct Push {
    const char* Answer;
    bool IsCounted;
  };
  constexpr Push accepted{R"({"statusCode": 0})", true}, refused{R"({"statusCode": 1078})", false};
  Push next = accepted;
  int season = 4, counted = 0;
  std::string status = "joined";
  // The locals are captured by reference, so assigning `season`, `status` or `counted` further
  // down changes what the server reports from then on.
  backend.Handle("endlessLeagueAction", [&](const Engine::JsonValue& variables) -> Engine::JsonValue {
    if (variables["action"] != "setScore")
      return Season(season, status,
                    Format(R"(, "leagueScoreList": [{"userid": "{}", "score": {}}])", UserUtils::UserId(), counted));
    // A fault holds for one push; the following ones are accepted. A repeated push thus gets
    // through, and a needless one shows up as a point too many.
    const Push push = std::exchange(next, accepted);
    if (push.IsCounted) counted += static_cast<int>(*variables["score"].AsWhole());
    return push.Answer ? Engine::JsonValue(push.Answer) : Engine::JsonValue();
  });
  ASSERT_TRUE(BeginLeague(Day(0)));
  ASSERT_TRUE(League::IsInEndlessLeague());
  backend.Latency = 1;
  int points = 0;
  // Two points are sent per row, so the five rows lead to 2, 4, 6, 8 and 10. If a push was counted
  // but its answer is lost, the game must look up the score before it sends again, or the row
  // would add 3.
  for (const Push& push : {accepted, refused, Push{nullptr, false}, Push{nullptr, true}, Push{"no JSON", true}}) {
    next = push;
    League::SendScore();
    World->Run(1.5);
    League::SendScore();  // during the push, or while its outcome is looked up
    World->Run(30);
    EXPECT_EQ(counted, points += 2) << (push.Answer ? push.Answer : "lost") << push.IsCounted;
    EXPECT_EQ(SavedLeague::WaitingScore, 0);
  }
  EXPECT_EQ(TakeErrors().size(), 1u) << "the answer without JSON";

  next = refused;
  League::SendScore();
  World->Run(1.5);
  // The season changes while the refused point is still waiting. It must be dropped rather than
  // sent into season 5.
  season = 5;
  counted = 0;
  World->Run(30);
  EXPECT_EQ(counted, 0) << "the point belongs to the season before";
  EXPECT_EQ(SavedLeague::WaitingScore, 0);

  League::SendScore();
  World->Run(10);
  EXPECT_EQ(counted, 1);
  season = 6;
  // The first answer still shows the old score of 1, and the score is cleared afterwards, so the
  // second one shows the new season at 0.
  for (const char* each : {"rewarded", "joined"}) {  // the player collects the reward of the season before
    status = each;
    League::FetchLeaderboardData(8);
    World->Run(5);
    counted = 0;
  }
  // The server ends up with 1, the same score as in the season before. A game that still compared
  // with that old score would take the point for uncounted and send it again, which gives 2.
  next = {nullptr, true};
  League::SendScore();
  World->Run(30);
  EXPECT_EQ(counted, 1) << "the answer to the first push was lost";
}

TEST_F(EndlessLeagueTest, ANewSeasonBeginsWithTheFirstRoundAlsoAfterAKill) {
  FakeBackend backend;
  backend.Answer("endlessLeagueAction", Season(4, "joined"));
  ASSERT_TRUE(BeginLeague(Day(0)));
  GlobalSaveData::_endlessLeagueLevelIndex = 3;
  SaveManager::SaveAll();
  backend.Answer("endlessLeagueAction", Season(5, "joined"));
  League::FetchLeaderboardData(8);
  World->Run(2);
  Signals::Get<RequestShowEndlessLeagueLeaderboardPopup>().Dispatch();
  ASSERT_TRUE(WaitFor("EndlessLeagueLeaderboardPopup"));
  EXPECT_EQ(GlobalSaveData::_endlessLeagueLevelIndex, 1);
  // Unlike the round 3 above, the reset is not saved by the test. The game has to have stored it,
  // otherwise round 3 would come back here.
  ASSERT_TRUE(RestartAt(Day(1)));
  EXPECT_EQ(GlobalSaveData::_endlessLeagueLevelIndex, 1);
}

TEST_F(EndlessLeagueTest, TheTimeOutOfASlowRequestKeepsTheAnswerToANewerOne) {
  FakeBackend backend;
  backend.Answer("endlessLeagueAction", Season(4, "joined"));
  ASSERT_TRUE(BeginLeague(Day(0)));
  backend.Answer("endlessLeagueAction", Season(5, "rewarded"));
  // The slow request goes first and the quick one a second later, so the newer answer arrives
  // while the older request is still open.
  for (const double latency : {30.0, 0.0}) {
    backend.Latency = latency;
    League::FetchLeaderboardData(8);
    World->Run(1);
  }
  EXPECT_TRUE(League::IsLeagueFinishedAndRewarded());
  // Leads to about 12 seconds after the slow request. Its answer needs 30, so what can arrive in
  // this stretch is its time-out, which must not undo the newer result.
  World->Run(10);
  EXPECT_TRUE(League::IsLeagueFinishedAndRewarded());
}

TEST_F(EndlessLeagueTest, AFailedFetchChangesNothingThatIsSaved) {
  FakeBackend backend;
  backend.Answer("endlessLeagueAction", Season(4, "joined", R"(, "groupID": "kept")"));
  ASSERT_TRUE(BeginLeague(Day(0)));
  // A status other than 0, an object without any fields, and no content at all: none of them may
  // replace the saved group or end the season.
  for (const char* answer : {R"({"statusCode": 1061})", R"({})", ""}) {
    backend.Answer("endlessLeagueAction", answer);
    League::FetchLeaderboardData(8);
    World->Run(2);
    EXPECT_TRUE(League::IsInEndlessLeague());
    EXPECT_FALSE(League::IsLeagueFinishedAndNotRewarded()) << answer;
    EXPECT_EQ(League::GetEndlessLeagueData()->groupID, "kept");
    EXPECT_FALSE(League::IsLeagueFinishedButOffline());
  }
  // About 20 seconds have already run since the first fetch, so 4900 more stay below the 5000 of
  // the season, and the 100 after that go past them.
  Engine::SkipSteppedClock(4900);
  EXPECT_FALSE(League::IsLeagueFinishedButOffline()) << "a minute and a half is left";
  Engine::SkipSteppedClock(100);
  EXPECT_TRUE(League::IsLeagueFinishedButOffline());
}

TEST_F(EndlessLeagueTest, ASeasonWithoutARewardHasAResultForThosePlayersWhoEnteredIt) {
  FakeBackend backend;
  backend.Answer("endlessLeagueAction", Season(4, "joined"));
  ASSERT_TRUE(BeginLeague(Day(0)));
  // The rows build on each other, since each season is compared with that of the row before: 4 and
  // the second 5 bring no change. Season 6 is new, but the player neither entered the arena nor
  // got past round 1. Either of these is enough to force the popup, as 7 and 8 show.
  const struct {
    int Season;
    bool HasShownResult, IsInArena;
    int Round;
    bool IsForced;
  } cases[] = {{4, false, true, 1, false},  {5, true, true, 1, false},  {5, false, true, 1, false},
               {6, false, false, 1, false}, {7, false, false, 2, true}, {8, false, true, 1, true}};
  for (const auto& expected : cases) {
    // Cleared for each row, as a season change noticed in an earlier row would otherwise still
    // count in this one.
    SavedLeague::IsSeasonChangedWithNoReward = false;
    SavedLeague::IsEndlessLeagueMetaSceneEntered = expected.IsInArena;
    GlobalSaveData::_endlessLeagueLevelIndex = expected.Round;
    SavedLeague::UpdateHasShownEndlessLeagueFinishPanelValue(expected.HasShownResult);
    backend.Queries.clear();
    backend.Answer("endlessLeagueAction", Season(expected.Season, "joined"));
    League::FetchLeaderboardData(8);
    World->Run(2);
    EXPECT_EQ(League::ShouldForceShowEndlessLeagueLeaderboardPopup(), expected.IsForced) << expected.Season;
  }
}

}  // namespace
