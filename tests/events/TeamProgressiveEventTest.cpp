// The team's progressive event on the server that players have.
#include "engine/frame/SteppedClock.h"
#include "engine/input/Seen.h"
#include "engine/text/Label.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/team_progressive/TeamProgressiveEventManager.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamManager.h"
#include "support/LiveEventTest.h"
#include "support/ShowsScreen.h"

using State = TeamProgressiveEventState;

namespace {

// The game runs against a server that keeps its state while the game is closed, so a test can
// interrupt any stage and compare both sides afterwards. Pins() reads the server's count and
// Unsent() the one in the save; together they show whether a pin was lost or counted twice.
class TeamProgressiveEventTest : public LiveEventTest {
 protected:
  // The level must be saved before the second start, because Reopen() closes the game without
  // saving.
  bool BeginOnTheFirstDay() {
    if (!ReopenAt(Day(9))) return false;
    Do("debug level 30");
    SaveManager::SaveAll();
    return Reopen();  // the server learns the level at the start
  }
  // Closes the game without saving and starts it again. The server goes on.
  bool Reopen() { return ReopenAt(Time::Utc()); }
  // The dialog listener is added after each start, while Dialogs belongs to the fixture and keeps
  // its texts across restarts until a test clears it.
  bool ReopenAt(DateTime time) {
    if (!RestartLiveAt(time)) return false;
    Signals::Get<RequestDialogPanel>().AddListener(this, [this](const std::string& text) { Dialogs.push_back(text); });
    World->Run(5);
    return true;
  }
  static TeamProgressiveEventManager& Event() { return *TeamProgressiveEventManager::Instance(); }
  // Gives the state two seconds after the request, so an answer that is delayed longer is not yet
  // reflected in it.
  State Fetch() {
    Event().GetDataFromBackend(true, {});
    World->Run(2);
    return Event().EventState();
  }
  // Only the signal of a finished level is sent; no level is played. A short secondsAfter lets a
  // test close the game while the pin is still on its way.
  void Win(float secondsAfter = 4) {
    Signals::Get<LevelFinished>().Dispatch(true);
    World->Run(secondsAfter);
  }
  int Pins() {
    Fetch();
    return Event().EventData().PinsOf(UserUtils::UserId());
  }
  static int Unsent() { return EventSystemSaveData::GetEarnedEventScore(KnotwellEventType::TeamProgressiveEvent); }
  static bool HasButton() { return Event().CanShowInMainMenu(EventButtonShowType::Normal); }

  std::vector<std::string> Dialogs;
};

// This is one continuous story: pins and gold carry over from stage to stage, so a win added in
// the middle shifts the numbers expected after it.
TEST_F(TeamProgressiveEventTest, TwoEventsInARowWithTheGameClosedAtEveryStage) {
  ASSERT_TRUE(BeginOnTheFirstDay());
  EXPECT_EQ(Fetch(), State::HasNoTeam);
  EXPECT_TRUE(HasButton());
  // No Fetch() follows this restart or the joining, so the state has to be right without the test
  // asking for it.
  ASSERT_TRUE(Reopen());
  EXPECT_EQ(Event().EventState(), State::HasNoTeam);
  ASSERT_TRUE(JoinTeam());
  EXPECT_EQ(Event().EventState(), State::Started);

  // Pins are counted once, whatever happens to them on the way.
  Win(0.02f);
  // Nothing is saved on closing, so the pin survives only if the win itself has stored or sent it
  // within 0.02 seconds.
  ASSERT_TRUE(Reopen());
  EXPECT_EQ(Pins(), 1) << "closed right after the win";
  // After a refusal the second pin may still wait in the save or may have been sent again, so only
  // the sum is fixed: 1 + 1 or 2 + 0.
  Do("debug server answer teamProgressiveEventSetPin 503");
  Win();
  EXPECT_EQ(Pins() + Unsent(), 2);
  // If the server has counted the pin and only its answer is lost, sending it again must not make
  // the count 4. The 70 seconds leave time for another attempt.
  Do("debug server answer teamProgressiveEventSetPin lost");
  Win();
  World->Run(70);
  EXPECT_EQ(Pins(), 3);
  Do("debug server answer teamProgressiveEventSetPin late 5");
  // The game closes two seconds after the win, before the answer that takes five. The pin must end
  // up on the server once and leave the save.
  Win(2);
  ASSERT_TRUE(Reopen());
  World->Run(5);
  EXPECT_EQ(Pins(), 4) << "closed before the answer came";
  EXPECT_EQ(Unsent(), 0);

  // A chest is granted once, even if the game is closed before the answer comes.
  Do("debug server team-points team_progressive 60");
  Fetch();
  ASSERT_GE(Event().Step(), 1);
  const int gold = GlobalSaveData::PlayerGold();
  Do("debug server answer teamProgressiveEventGetChest late 5");
  // The gold was read before the claim. The game closes after one second of the five, so the
  // reward has to arrive after the restart, and the second restart below must not add it again.
  Event().ClaimReward(1, {});
  World->Run(1);
  ASSERT_TRUE(Reopen());
  Fetch();
  EXPECT_TRUE(Event().IsStepClaimed(1));
  // Chests are numbered from 1 but the list of rewards starts at 0, so [0][0] is the first reward
  // of chest 1.
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + Event().StepRewards()[0][0].Amount);
  ASSERT_TRUE(Reopen());
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + Event().StepRewards()[0][0].Amount);

  // The end, the minute in which the results are made, and the next event.
  const std::string first = Event().EventData().eventID;
  // These points go to the team alone, which is why the player's own progress is still 4 after the
  // end.
  Do("debug server team-points team_progressive 60");
  Do("debug server end team_progressive");
  EXPECT_EQ(Fetch(), State::WaitingForResults);
  ASSERT_TRUE(Reopen());
  World->Run(70);
  EXPECT_EQ(Event().EventState(), State::HasRewardFromCurrent);
  EXPECT_EQ(Event().IndividualProgress(), 4);
  ASSERT_TRUE(Reopen());
  Do("debug server begin team_progressive");
  // The finished event becomes the previous one. EventData() already describes the new event,
  // while the state and IndividualProgress() stay with the old one until its reward is claimed.
  EXPECT_EQ(Fetch(), State::HasRewardFromPrevious);
  EXPECT_NE(Event().EventData().eventID, first);
  ASSERT_TRUE(Reopen());
  EXPECT_EQ(Event().EventState(), State::HasRewardFromPrevious);
  EXPECT_EQ(Event().IndividualProgress(), 4);
  Win();
  EXPECT_EQ(Pins(), 1) << "the next event counts while rewards of the first one wait";

  std::vector<bool> reports;
  const int before = GlobalSaveData::PlayerGold();
  // Once the claim is reported, the state falls back to the running event and Progress() switches
  // from the old team score to the new one. The pin won meanwhile stays counted.
  Event().ClaimIndividualReward({this, [&](bool isGranted) { reports.push_back(isGranted); }});
  World->Run(3);
  EXPECT_THAT(reports, testing::ElementsAre(true));
  EXPECT_GT(GlobalSaveData::PlayerGold(), before);
  EXPECT_EQ(Event().EventState(), State::Started);
  EXPECT_EQ(Event().Progress(), Event().EventData().teamScore);
  ASSERT_TRUE(Reopen());
  EXPECT_EQ(Event().EventState(), State::Started);
  EXPECT_EQ(Pins(), 1);

  // Whoever leaves is told, and is paid in the next team.
  Do("debug server team-points team_progressive 60");
  Dialogs.clear();
  // The name is read before leaving because the popup must later show the team in which the reward
  // was earned.
  const std::string oldTeam = TeamManager::MyPlayerTeamData()->teamName;
  TeamManager::Instance()->LeaveTeam();
  World->Run(3);
  EXPECT_FALSE(Dialogs.empty());
  EXPECT_EQ(Event().EventState(), State::HasNoTeam);
  Do("debug server end team_progressive");
  World->Run(65);
  // The reward is already waiting, but without a team the state stays HasNoTeam; it appears only
  // after joining.
  EXPECT_EQ(Fetch(), State::HasNoTeam);
  ASSERT_TRUE(JoinTeam(oldTeam));
  EXPECT_EQ(Fetch(), State::HasRewardFromCurrent);
  Signals::Get<RequestShowTeamProgressiveEventPopup>().Dispatch();
  ASSERT_TRUE(WaitFor("TeamProgressiveEventPopup"));
  EXPECT_EQ(Engine::FindActive("TeamProgressiveEventPopup/popup/content/board/name").at(0)->Get<Engine::Label>()->text,
            oldTeam);
  Event().ClaimIndividualReward({});
  World->Run(3);
  EXPECT_EQ(Event().EventState(), State::Ended);
  EXPECT_FALSE(HasButton());
}

TEST_F(TeamProgressiveEventTest, AnAnswerFromBeforeJoiningATeamIsTooOld) {
  ASSERT_TRUE(BeginOnTheFirstDay());
  // The request leaves while the player has no team, and its answer comes in the seventh of the
  // eight seconds that joining takes. It must not set the state back to HasNoTeam.
  Do("debug server answer teamProgressiveEventLeaderboard late 7");
  Event().GetDataFromBackend(true, {});
  ASSERT_TRUE(JoinTeam());  // which takes eight seconds
  EXPECT_EQ(Event().EventState(), State::Started);
}

TEST_F(TeamProgressiveEventTest, TheIntroductionLeadsToATeamIfThePlayerHasLostHisMeanwhile) {
  ASSERT_TRUE(BeginOnTheFirstDay());
  ASSERT_TRUE(JoinTeam());
  Signals::Get<RequestShowTeamProgressiveEventInfoPopup>().Dispatch(std::make_shared<TeamEventInfoPopupProperties>());
  ASSERT_TRUE(WaitFor("TeamProgressiveEventInfoPopup"));
  // The popup was opened while the player had a team, so its button must check the team at the
  // moment of the tap.
  TeamManager::Instance()->LeaveTeam();
  World->Run(3);
  Do("tap TeamProgressiveEventInfoPopup/continue");
  World->Run(2);
  EXPECT_FALSE(IsOpen("TeamProgressiveEventPopup"));
}

TEST_F(TeamProgressiveEventTest, PinsThatComeTooLateAreNotForgottenSilently) {
  ASSERT_TRUE(BeginOnTheFirstDay());
  ASSERT_TRUE(JoinTeam());
  ASSERT_EQ(Event().EventState(), State::Started);
  Do("debug server answer teamProgressiveEventSetPin 503");
  // Only one second passes, so the refused pin is still in the save when the event ends.
  Win(1);
  ASSERT_EQ(Unsent(), 1);
  Do("debug server end team_progressive");
  Dialogs.clear();
  // Fetching reveals the end: the unsent pin is dropped, and exactly one dialog names how many
  // were lost, here 1. Dialogs is cleared first so that earlier texts do not count.
  Fetch();
  EXPECT_EQ(Unsent(), 0);
  EXPECT_THAT(Dialogs, testing::ElementsAre(testing::HasSubstr("1")));
}

TEST_F(TeamProgressiveEventTest, ByTouchesFromTheInvitationToTheRewards) {
  ShowsScreen("TeamProgressiveEventInfoPopup");
  ShowsScreen("TeamProgressiveEventPopup");
  // The other offers are switched off and the rush event stays locked, as 99 is above the level 30
  // of this player. Otherwise their screens could get in the way of the taps.
  for (const char* other : {"LimitedTimeOffersEventIsActive", "JourneyPassIsActive"}) SetRemote(other, "false");
  SetRemote("RushEventUnlockLevel", "99");
  ASSERT_TRUE(BeginOnTheFirstDay());
  ASSERT_TRUE(WaitFor("TeamProgressiveEventInfoPopup")) << "it invites the player once";
  EXPECT_FALSE(Engine::FindActive("TeamProgressiveEventInfoPopup/popup/content/timer").empty());
  Do("tap TeamProgressiveEventInfoPopup/continue");  // to the team page
  World->Run(2);
  Do("tap join/button");
  Do("tap TeamRow/look");
  Do("tap buttons/join/button");
  Do("tap UsernamePopup/confirm");
  World->Run(4);
  ASSERT_TRUE(TeamManager::MyPlayerTeamData());
  Do("tap tab2");
  World->Run(1);

  // The first tap on the button shows the introduction, and its continue button now leads to the
  // event, since the player has a team. The later taps open the event directly.
  Do("tap TeamProgressiveButton");
  ASSERT_TRUE(WaitFor("TeamProgressiveEventInfoPopup"));
  Do("tap TeamProgressiveEventInfoPopup/continue");
  ASSERT_TRUE(WaitFor("TeamProgressiveEventPopup"));
  Do("tap chest3/chest");  // what it holds
  World->Run(1);
  Do("tap TeamProgressiveEventPopup/close");
  ASSERT_TRUE(WinLevel());
  World->Run(8);
  Do("tap panel/collect");  // the reward of the missions
  World->Run(3);
  Do("tap TeamProgressiveButton");
  ASSERT_TRUE(WaitFor("TeamProgressiveEventPopup"));
  EXPECT_GE(Pins(), 1);

  Do("debug server team-points team_progressive 60");
  Fetch();
  Do("tap chest1/open");
  ASSERT_TRUE(CollectRewardPopup());
  EXPECT_FALSE(IsOpen("TeamProgressiveEventPopup"));
  EXPECT_TRUE(Event().IsStepClaimed(1));

  // More points before the end leave something to claim after chest 1 was collected. One claim at
  // the bottom must settle all of it, as the state is Ended afterwards.
  Do("debug server team-points team_progressive 60");
  Do("debug server end team_progressive");
  Fetch();
  World->Run(70);
  Do("tap TeamProgressiveButton");
  ASSERT_TRUE(WaitFor("TeamProgressiveEventPopup"));
  Do("tap bottom/claim");
  ASSERT_TRUE(CollectRewardPopup());
  EXPECT_EQ(Event().EventState(), State::Ended);
}

}  // namespace
