/*
 * Plays the leaderboards page in the whole game against a LiveServer and compares what the rows
 * show with what LeaderboardSaveData holds. OpenPage starts the game at a given moment of the
 * stepped clock and dispatches the navigation signal; Board and OwnRow then search the live screen
 * for a board and for the player's row. A second OpenPage within a test ends the running game and
 * starts it again on a later day, so boards have to be looked up anew after it. Wins are written
 * straight into GlobalSaveData, while taps and drags go through Do.
 */
#include "engine/frame/SteppedClock.h"
#include "foundation/signals/MainMenuSignals.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "social/leaderboards/ui/WeeklyLeaderboardContainer.h"
#include "social/network/FacebookConnectionManager.h"
#include "social/teams/TeamManager.h"
#include "support/LiveEventTest.h"
#include "support/LiveServer.h"
#include "support/ShowsScreen.h"
#include "ui/framework/UIFrame.h"
#include "ui/menu/pager/MainMenuPages.h"

using Saved = LeaderboardSaveData;

namespace {

// The leaderboards page with the server that players have.
class LeaderboardsTest : public LiveEventTest {
 protected:
  LeaderboardsTest() {
    SetRemote("WeeklyLeaderboardActive", "true");
    SetRemote("FriendsLeaderboardActive", "true");
  }

  // Returns false if the game does not begin or the menu does not appear, which is why callers
  // wrap it in ASSERT_TRUE. The clock is set before the server and the game start. A level of 0
  // leaves the saved progress alone, as a restart within a test needs.
  bool OpenPage(DateTime utc, int level = 0) {
    Kill();
    Time::UseSteppedClock(utc);
    // Emplacing destroys the server of an earlier call before the new one is built on the current
    // World.
    Server.emplace(*World);
    if (!Begin() || !WaitFor("MenuPanel")) return false;
    if (level > 0) {
      Do(Format("debug level {}", level));
      GlobalSaveData::SetUsername("Tester");
    }
    World->Run(5);
    Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Leaderboards, true);
    World->Run(2);
    return true;
  }

  static void WinLevels(int count) {
    for (; count > 0; --count) GlobalSaveData::IncrementLevel();
  }

  // Hidden boards have to be found too, since tests ask here whether a board is inactive. A
  // missing board throws instead of giving back null, so callers use the reference without a
  // check.
  static LeaderboardContainer& Board(LeaderboardType type) {
    for (auto* board : UIFrameHelper::UIFrame->GetObject().GetAllInChildren<LeaderboardContainer>(true))
      if (board->leaderboardType == type) return *board;
    throw std::runtime_error("There is no such board");
  }
  // The player's row, which stays at the edge of the list while it is out of sight.
  static const RankingEntry& OwnRow(LeaderboardType type) {
    // The entry comes from the row on the screen and not from the saved lists, so a comparison
    // with Saved checks the display as well.
    for (const auto* row : Board(type).leaderboardGrid->GetObject().GetAllInChildren<LeaderboardPanelUIItem>())
      if (row->IsConstantItem()) return row->row->Entry();
    throw std::runtime_error("The player's row cannot be seen");
  }

  std::optional<LiveServer> Server;
};

TEST_F(LeaderboardsTest, ThePlayersRowAndTheSavedRankAgreeOnTheWholeClimb) {
  SetRemote("WeeklyUnlockLevel", "301");  // the page would turn to the week
  ASSERT_TRUE(OpenPage(Day(0), 2));
  World->Run(3);
  int rank = Saved::_playerLastWorldRank;
  ASSERT_GT(rank, 2000);
  // Ends at level 300, one below the unlock level set above, so the Players board stays in front.
  // A single step after each win has to be enough to bring the row and the saved rank up to date.
  while (GlobalSaveData::Level() < 300) {
    WinLevels(1);
    World->Step(0.02f);
    const RankingEntry& own = OwnRow(LeaderboardType::Players);
    ASSERT_EQ(own.score, GlobalSaveData::Level());
    ASSERT_EQ(own.rank, Saved::_playerLastWorldRank);
    ASSERT_LE(own.rank, rank);
    const auto& rows = Saved::globalLeaderboardPlayers;
    // Ranks count from 1 and the list from 0: rank 2500 sits at rows[2499] and its neighbour above
    // at rows[2498]. The second lookup therefore needs a rank of at least 2.
    ASSERT_EQ(rows[own.rank - 1].uID, own.userID);
    ASSERT_GE(rows[own.rank - 2].l, own.score);
    rank = own.rank;
  }
  EXPECT_LT(rank, 2000);

  // The region has a saved rank of its own. The variable rank still holds the world rank of the
  // last win, and the rank within the region must be the smaller number.
  Do("tap LeaderBoardsPanel/content/boards/card/players/region");
  World->Run(1);
  EXPECT_EQ(OwnRow(LeaderboardType::Players).rank, Saved::_playerLastLocalRank);
  EXPECT_LT(Saved::_playerLastLocalRank, rank);
}

TEST_F(LeaderboardsTest, AFoundedTeamHasItsRankAtTheNextVisit) {
  ASSERT_TRUE(OpenPage(Day(0), 30));
  // The teams board is opened once before the team exists, so the later visit has to replace what
  // was fetched then.
  Do("tap tabs/teams");
  World->Run(2);
  Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Home, true);
  World->Run(1);
  TeamManager::Instance()->CreateMyTeam("1", "Knots", "", true, 0, {});
  World->Run(5);
  Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Leaderboards, true);
  World->Run(3);
  EXPECT_EQ(OwnRow(LeaderboardType::Teams).teamName, "Knots");
  Do("tap teams/region");
  World->Run(2);
  EXPECT_EQ(OwnRow(LeaderboardType::Teams).teamName, "Knots");
}

TEST_F(LeaderboardsTest, ATapOnARowWhileTheListSpringsBackFromItsEndOffersToViewTheTeam) {
  ASSERT_TRUE(OpenPage(Day(1), 60));
  // Six drags along the same column push the list past its end, and the short run after them
  // leaves it still moving back when the tap comes. That movement must not close the container
  // which the tap opens.
  for (int i = 0; i < 6; ++i) Do("drag 540 1300 540 300");
  World->Run(0.1);
  Do("tap 400 1240");
  World->Run(0.5);
  EXPECT_TRUE(Board(LeaderboardType::Weekly).leaderboardGrid->viewTeamOperationContainer->IsShown());
}

// The requests of the first boards end when the player leaves the game for a moment.
TEST_F(LeaderboardsTest, BoardsThatCouldNotBeFetchedAreFetchedAtTheNextVisit) {
  // Starts the game by hand instead of through OpenPage, because the player has to leave between
  // the menu and the first visit to the page.
  Time::UseSteppedClock(Day(0));
  Server.emplace(*World);
  ASSERT_TRUE(Begin() && WaitFor("MenuPanel"));
  Do("debug level 45");
  Do("away 60");
  World->Run(5);
  EXPECT_FALSE(LeaderboardManager::IsConnectionSuccessful);
  Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Leaderboards, true);
  World->Run(2);
  EXPECT_TRUE(Board(LeaderboardType::Weekly).GetObject().IsActive());
}

TEST_F(LeaderboardsTest, ThePageOpensOnTheWeekOnceThatIsUnlocked) {
  ASSERT_TRUE(OpenPage(Day(0), 44));
  EXPECT_TRUE(Board(LeaderboardType::Players).GetObject().IsActive());
  // Level 44 is one short of the week, so this single win reaches 45 and unlocks it. The page has
  // to switch boards at once, as no time runs before the checks.
  WinLevels(1);
  EXPECT_TRUE(Board(LeaderboardType::Weekly).GetObject().IsActive());
  EXPECT_FALSE(Board(LeaderboardType::Players).GetObject().IsActive());
}

TEST_F(LeaderboardsTest, AWeekThatEndsWhileTheGameIsClosedPaysOnceAndTheNextOneBegins) {
  ShowsScreen("WeeklyInfoTutorialPopup");
  ASSERT_TRUE(OpenPage(Day(1), 60));
  const auto& container = static_cast<WeeklyLeaderboardContainer&>(Board(LeaderboardType::Weekly));
  const int week = Saved::_lastWeeklyEventId;
  Do("tap LeaderBoardsPanel/info");
  ASSERT_TRUE(WaitFor("WeeklyInfoTutorialPopup"));
  Do("tap WeeklyInfoTutorialPopup/steps");
  World->Run(1);
  const int score = OwnRow(LeaderboardType::Weekly).score;
  // The win happens while another board is in front, so the weekly score has to grow by one
  // without being watched.
  Do("tap LeaderBoardsPanel/content/boards/tabs/players");
  WinLevels(1);
  Do("tap LeaderBoardsPanel/content/boards/tabs/weekly");
  EXPECT_EQ(OwnRow(LeaderboardType::Weekly).score, score + 1);
  WinLevels(200);
  World->Run(3);
  EXPECT_EQ(container.weeklyGrid->podium[0]->Entry().username, "Tester");

  // Seven days after the first start the week is over. No level is passed, so the game goes on
  // from the saved one, and the board is looked up again because the old reference belonged to the
  // game that has ended.
  ASSERT_TRUE(OpenPage(Day(8)));
  const auto& finished = static_cast<WeeklyLeaderboardContainer&>(Board(LeaderboardType::Weekly));
  ASSERT_TRUE(finished.IsClaimOrContinueButtonActive());
  EXPECT_GE(finished.weeklyGrid->podium[0]->Entry().score, 200);
  const int gold = GlobalSaveData::PlayerGold();
  finished.claimButton->Click();  // by code, since the menu greets players who were away
  ASSERT_TRUE(CollectRewardPopup());
  EXPECT_GE(GlobalSaveData::PlayerGold(), gold + 1000);
  EXPECT_FALSE(finished.IsClaimOrContinueButtonActive());
  EXPECT_EQ(Saved::_lastWeeklyEventId, week + 1);

  ASSERT_TRUE(OpenPage(Day(9)));
  EXPECT_FALSE(
      static_cast<WeeklyLeaderboardContainer&>(Board(LeaderboardType::Weekly)).IsClaimOrContinueButtonActive());
}

TEST_F(LeaderboardsTest, EachWonWeekIsShownAndPaidThoughTheResultBeforeWasNotLookedAt) {
  // Looks the board up at each call, as the game is started anew in between. The return type auto&
  // hands out the board itself and not a copy.
  const auto board = []() -> auto& { return static_cast<WeeklyLeaderboardContainer&>(Board(LeaderboardType::Weekly)); };
  ASSERT_TRUE(OpenPage(Day(1), 60));
  WinLevels(200);
  SaveManager::SaveAll();
  ASSERT_TRUE(OpenPage(Day(8)));
  ASSERT_TRUE(board().IsClaimOrContinueButtonActive());
  // These wins count for the second week although the result of the first is still unclaimed.
  WinLevels(400);
  World->Run(3);
  // 7 * 86400 is 604800 seconds, a whole week, so the second week ends as well without a restart.
  Engine::SkipSteppedClock(7 * 86400);  // while the page shows the first result
  for (int week = 1; week <= 2; ++week) {
    World->Run(10);
    ASSERT_TRUE(board().IsClaimOrContinueButtonActive());
    // Compares two truths: in round 1 the winner's score must be below 400, as the first week had
    // 200 wins, and in round 2 it must be at least 400. The results are thus shown in the order of
    // their weeks.
    EXPECT_EQ(board().weeklyGrid->podium[0]->Entry().score >= 400, week == 2);
    const int gold = GlobalSaveData::PlayerGold();
    board().claimButton->Click();
    ASSERT_TRUE(CollectRewardPopup());
    EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 1000);
  }
  SaveManager::SaveAll();
  ASSERT_TRUE(OpenPage(Day(29)));
  EXPECT_FALSE(board().IsClaimOrContinueButtonActive()) << "a week without the player";
}

TEST_F(LeaderboardsTest, AWeeklyRewardIsGrantedOnceThoughTheAnswerToItsClaimIsBad) {
  ASSERT_TRUE(OpenPage(Day(1), 60));
  const auto isOffered = [] {
    return static_cast<WeeklyLeaderboardContainer&>(Board(LeaderboardType::Weekly)).IsClaimOrContinueButtonActive();
  };
  const auto claim = [] {
    static_cast<WeeklyLeaderboardContainer&>(Board(LeaderboardType::Weekly)).claimButton->Click();
  };
  // The first pair is spelled out to give the list its type, and the other two convert to it. The
  // rounds cover a lost answer, a lost answer with the game closed afterwards, and an answer that
  // cannot be understood.
  for (int week = 1; const auto& [fault, isClosed] : {std::pair("lost", false), {"lost", true}, {"says {}", false}}) {
    WinLevels(200);
    World->Run(3);
    SaveManager::SaveAll();
    // Rounds 1, 2 and 3 open on days 8, 15 and 22, each a week after the one before. The closed
    // round opens once more a day later, on day 16.
    ASSERT_TRUE(OpenPage(Day(7 * week + 1)));
    ASSERT_TRUE(isOffered());
    const int gold = GlobalSaveData::PlayerGold();
    // Set after OpenPage, which builds a new Server, and before the click that sends the claim.
    Do(Format("debug server answer leaderboardAction/weeklyGetReward {}", fault));
    claim();
    if (isClosed) {
      World->Run(1);
      ASSERT_TRUE(OpenPage(Day(7 * week + 2)));
      EXPECT_FALSE(isOffered()) << "the claim goes on by itself";
    }
    ASSERT_TRUE(CollectRewardPopup());
    World->Run(5);
    EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 1000);
    EXPECT_FALSE(isOffered());
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("GetLeaderboardWeeklyReward failed !1078")));
    ++week;
  }
}

TEST_F(LeaderboardsTest, AClaimedWeekIsNotOfferedAgainByALateAnswer) {
  ASSERT_TRUE(OpenPage(Day(1), 60));
  WinLevels(200);
  World->Run(3);
  auto& board = static_cast<WeeklyLeaderboardContainer&>(Board(LeaderboardType::Weekly));
  Do("debug server answer leaderboardAction/weeklyLeaderboardPrev late 6");
  Engine::SkipSteppedClock(7 * 86400);
  // Asks twice because one answer is held back by 6: the other arrives in time to offer the claim.
  // The run of 7 after the click then lets the late one in, which must not offer the week again.
  for (int i = 0; i < 2; ++i) {
    board.GetData(true, false);
    World->Run(1);
  }
  ASSERT_TRUE(board.IsClaimOrContinueButtonActive());
  board.claimButton->Click();
  World->Run(7);
  EXPECT_FALSE(board.IsClaimOrContinueButtonActive());
}

TEST_F(LeaderboardsTest, FriendsAppearAfterTheLogInAndLeaveWithTheLogOut) {
  ShowsScreen("SocialLoginPopup");
  ASSERT_TRUE(OpenPage(Day(0), 20));
  Do("tap LeaderBoardsPanel/content/boards/tabs/friends");
  World->Run(1);
  const LeaderboardContainer& friends = Board(LeaderboardType::Friends);
  EXPECT_FALSE(friends.leaderboardGrid->GetObject().IsActive());
  Do("tap card/friends/login/button");
  ASSERT_TRUE(WaitFor("SocialLoginPopup"));
  Do("tap SocialLoginPopup/close");
  World->Run(1);
  EXPECT_FALSE(IsOpen("ConnectionStatusInformationPopup")) << "the player has cancelled it";
  Do("tap card/friends/login/button");
  ASSERT_TRUE(WaitFor("SocialLoginPopup"));
  Do("tap person2");
  ASSERT_TRUE(WaitFor("ConnectionStatusInformationPopup"));
  Do("tap ConnectionStatusInformationPopup/continue");
  World->Run(2);
  Do("tap LeaderBoardsPanel/content/boards/tabs/friends");
  World->Run(2);
  EXPECT_EQ(Saved::leaderboardFriends.size(), 9u);
  EXPECT_EQ(OwnRow(LeaderboardType::Friends).score, 20);

  // The social network answers with an error, as it does for a player that it does not know.
  const std::string person = Engine::Preferences::GetText("SocialNetworkUser");
  // A failed fetch must keep the nine entries that are already there. The real user is put back
  // before the logout, so that the logout concerns the person who logged in.
  Engine::Preferences::SetText("SocialNetworkUser", "nobody");
  Board(LeaderboardType::Friends).GetData(true, false);
  World->Run(2);
  EXPECT_EQ(Saved::leaderboardFriends.size(), 9u);
  Engine::Preferences::SetText("SocialNetworkUser", person);

  FacebookConnectionManager::Logout();
  World->Run(1);
  EXPECT_FALSE(friends.leaderboardGrid->GetObject().IsActive());
}

}  // namespace
