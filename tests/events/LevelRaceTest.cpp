/*
 * Plays two online races against the simulated server, from joining through scoring to the reward.
 * Level results are dispatched as signals, the managers push scores, and a fresh leaderboard is
 * fetched before many of the checks. Debug commands make the server fail, lose, repeat or delay an
 * answer, to prove that each point is counted once. The level race adds up points, whereas the
 * voyage sends its whole streak, so the same disturbances lead to different scores.
 */
#include "engine/frame/SteppedClock.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/races/WinstreakEventManager.h"
#include "support/LiveEventTest.h"

using Race = LevelRaceEventManager;
using Status = LevelRaceEventUserStatus;

namespace {

// The managers of the races on the server that players have.
class LevelRaceTest : public LiveEventTest {
 protected:
  // Manager stays null when the restart fails, so each test has to assert the result before it
  // uses the other helpers. The listeners are added after the start and count only what is
  // requested from then on.
  bool BeginRace() {
    if (!RestartLiveAt(Day(1))) return false;
    Do("debug level 30");
    World->Run(10);
    Manager = Race::Instance().Get();
    Signals::Get<RequestShowLevelRaceEventPopup>().AddListener(this, [this](bool) { ++Popups; });
    Signals::Get<RequestShowLevelRaceEventTutorialPopup>().AddListener(this, [this](bool) { ++Tutorials; });
    return true;
  }
  // Two seconds are enough for a normal answer; a delayed one arrives after the status has been
  // read.
  Status Fetch() {
    Manager->GetLeaderboard(true, false);
    World->Run(2);
    return Manager->CurrentEventInfo().userStatus;
  }
  void Finish(bool isSuccess, int count = 1) {
    // The results follow each other without time in between, so several wins can meet a push that
    // is still running.
    for (; count > 0; --count) Signals::Get<LevelFinished>().Dispatch(isSuccess);
    World->Run(4);
  }
  int Score() const {
    // The index is filled in by the call and not needed here.
    int index = 0;
    return Manager->GetMyUser(index).score;
  }

  Race* Manager = nullptr;
  int Popups = 0, Tutorials = 0;
};

TEST_F(LevelRaceTest, FromJoiningToTheReward) {
  ASSERT_TRUE(BeginRace());
  EXPECT_FALSE(Manager->CanShowInMainMenu(EventButtonShowType::Normal)) << "nothing is known of the race yet";
  Finish(true);
  ASSERT_EQ(Fetch(), Status::notjoined);
  EXPECT_TRUE(Manager->CanShowAutoPopup());

  Manager->TryJoin();
  World->Run(4);
  ASSERT_EQ(Manager->CurrentEventInfo().userStatus, Status::joined);
  EXPECT_EQ(Tutorials, 1);
  EXPECT_EQ(Score(), 0) << "the level before joining does not count";
  EXPECT_FALSE(Manager->CanShowAutoPopup());

  Finish(false);
  EXPECT_EQ(Score(), 0);
  Finish(true);
  EXPECT_EQ(Score(), 1);
  // The failure applies to one push. The point stays owed, and the next win brings the score from
  // 1 to 3.
  Do("debug server answer levelRaceAction/setScore 503");
  Finish(true);
  EXPECT_EQ(Score(), 1) << "the push has failed";
  Finish(true);
  EXPECT_EQ(Score(), 3) << "the next one sends both";
  Do("debug server answer levelRaceAction/setScore lost");
  Finish(true);
  World->Run(10);
  EXPECT_EQ(Score(), 4) << "counted, though the answer was lost";
  Finish(true);
  EXPECT_EQ(Score(), 5) << "nothing is counted twice";
  Do("debug server answer levelRaceAction/setScore twice");
  Finish(true);
  EXPECT_EQ(Score(), 6) << "the network has delivered the push twice";
  // Plays a second device that adds 3 points: 6 + 3 = 9. The next win of this device fails at
  // first and is sent again, which makes 10.
  MarketingSDK::BackendServiceManager().SendQuery(
      "mutation($score: Int) { levelRaceAction(action: \"setScore\", score: $score) }", {{"score", 3}}, 8, {});
  World->Run(1);
  Fetch();
  Do("debug server answer levelRaceAction/setScore 503");
  Finish(true);
  World->Run(10);
  Fetch();
  EXPECT_EQ(Score(), 10) << "another device has earned points, too";
  // The score stops at the target: 10 + 15 would be 25, but 15 is counted and the race is won.
  Finish(true, 15);
  ASSERT_EQ(Fetch(), Status::rewarded);
  EXPECT_EQ(Score(), 15);
  EXPECT_EQ(Race::GetUserRank(UserUtils::UserId()), 1);
  EXPECT_FALSE(Manager->GetRewardTypesAndAmounts()[1].empty());
  EXPECT_TRUE(Manager->CanShowAutoPopup());
  Manager->ShowAutoPopup();
  World->Run(4);
  EXPECT_EQ(Popups, 1);
  // Showing the popup once uses it up, although the reward has not been claimed yet.
  EXPECT_FALSE(Manager->CanShowAutoPopup());

  std::vector<ClaimAnswer> claims;
  // The failed claim gives no value, since nobody knows whether it was paid. The repeated one
  // still reports a payment once, and the last is refused because the reward is already gone.
  for (const char* how : {"503", "twice", "late 1"}) {
    Do(Format("debug server answer levelRaceAction/getReward {}", how));
    Manager->SendGetReward({this, [&](ClaimAnswer isPaid) { claims.push_back(isPaid); }});
    World->Run(3);
  }
  EXPECT_THAT(claims, testing::ElementsAre(std::nullopt, true, false)) << "only an answer is a refusal";
  EXPECT_EQ(Fetch(), Status::notjoined);
}

TEST_F(LevelRaceTest, AnAnswerFromBeforeJoiningIsTooOld) {
  ASSERT_TRUE(BeginRace());
  ASSERT_EQ(Fetch(), Status::notjoined);
  // The answer is asked for before joining and arrives four seconds later, when the player has
  // joined. It still says "not joined" and must be ignored; six seconds cover its arrival.
  Do("debug server answer levelRaceAction/leaderboard late 4");
  Manager->GetLeaderboard(true, false);
  Manager->TryJoin();
  World->Run(6);
  EXPECT_EQ(Manager->CurrentEventInfo().userStatus, Status::joined);
  Finish(true);
  EXPECT_EQ(Score(), 1);
}

TEST_F(LevelRaceTest, WhoHasNotFinishedAtTheEndHasLostAndAFailedFetchChangesNothing) {
  ASSERT_TRUE(BeginRace());
  ASSERT_EQ(Fetch(), Status::notjoined);
  Manager->TryJoin();
  World->Run(4);
  Do("debug server answer levelRaceAction 503");
  EXPECT_EQ(Fetch(), Status::joined);
  // The remaining time runs on by the local clock, without a successful fetch.
  const int left = Manager->GetRemainingTimeInSeconds();
  World->Run(10);
  EXPECT_NEAR(Manager->GetRemainingTimeInSeconds(), left - 10, 1);
  Do("debug server end level_race");
  EXPECT_EQ(Fetch(), Status::lose);
  EXPECT_FALSE(Manager->CanJoin());
  EXPECT_FALSE(Manager->CanShowInMainMenu(EventButtonShowType::Normal));
  // The saved join has to be cleared too, or the lost race would block the next one.
  EXPECT_FALSE(EventSystemSaveData::GetHasJoined(KnotwellEventType::LevelRaceEvent));
}

// The voyage begins a week after the level race.
TEST_F(LevelRaceTest, TheStreakVoyageSendsTheWholeStreakAndAKilledLevelIsLost) {
  ASSERT_TRUE(BeginRace());
  Do("debug level 60");
  Engine::SkipSteppedClock(7 * 86400);
  World->Run(5);
  WinstreakEventManager& voyage = *WinstreakEventManager::Instance();
  // Fetches the leaderboard before reading it, so the value is the server's count and not merely a
  // local one.
  const auto streak = [&] {
    voyage.GetLeaderboard(true, false);
    World->Run(2);
    int index = 0;
    return voyage.GetMyUser(index).score;
  };
  EXPECT_EQ(streak(), 0);
  voyage.TryJoin();
  World->Run(4);
  ASSERT_EQ(voyage.CurrentEventInfo().userStatus, StreakVoyageEventUserStatus::joined);
  EXPECT_EQ(voyage.GetCurrentStageTarget(), 4);
  Finish(true, 2);
  EXPECT_EQ(streak(), 2);
  // A push replaces the streak here: the other device sets it from 2 to 1, and the next win makes
  // it 2. Adding, as in the level race, would give 4.
  MarketingSDK::BackendServiceManager().SendQuery(
      "mutation($score: Int) { winStreakAction(action: \"setScore\", score: $score) }", {{"score", 1}}, 8, {});
  World->Run(1);
  Finish(true);
  EXPECT_EQ(streak(), 2) << "another device has lost and won a level";
  Do("debug server answer winStreakAction/setScore lost");
  Finish(true);
  World->Run(10);
  EXPECT_EQ(streak(), 3) << "counted once, though the answer was lost";
  Finish(false);
  EXPECT_EQ(streak(), 0);
  Finish(true, 3);
  EXPECT_EQ(streak(), 3);

  // A level that was killed counts as lost. The reset to 0 is pushed at the next visit, fails, and
  // has to be kept for the visit after that.
  Signals::Get<GameIsClosedOrCrashedOnGameplay>().Dispatch();
  Do("debug server answer winStreakAction/setScore 503");
  for (const int expected : {3, 0}) {  // the first push fails, and the next visit sends it again
    voyage.CheckAndShowEventPopup();
    World->Run(4);
    EXPECT_EQ(streak(), expected);
  }
  // Four wins reach the target of the first stage, which was checked above.
  Finish(true, 4);
  EXPECT_EQ(streak(), 4);
  EXPECT_EQ(voyage.CurrentEventInfo().userStatus, StreakVoyageEventUserStatus::rewarded);
  EXPECT_EQ(voyage.GetRewardTypeAndAmountForRank().size(), 2u);
  voyage.SendGetReward({});
  World->Run(4);
  // Called for its fetch alone, which brings the step after the claimed stage.
  streak();
  EXPECT_EQ(voyage.GetCurrentStep(), 2);
}

}  // namespace
