// The season pass: its saved season, points, claims and the premium.
#include "board/level/LevelManager.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "store/season_pass/JourneyPassPopupProperties.h"
#include "support/FakeBackend.h"
#include "support/RecordedAnalytics.h"
#include "support/StoreFixture.h"
#include "ui/framework/InfoDialog.h"
#include "ui/hud/CurrencyHudWidget.h"
#include "ui/menu/home/MainMenuPanel.h"
#include "ui/menu/home/MainMenuPlayButton.h"

namespace {

using SeasonSave = JourneyPassEventSaveData;
using Settings = JourneyPassEventRemoteSettings;
using testing::ElementsAre;

// Tests the rules of the season pass against a backend whose answers the test writes itself. Fetch
// replaces the answer and makes the game ask for it; Season and Previous then give direct access
// to the saved seasons, both of which can be empty. Tests that repeat a round drop the backend
// before Kill and let StartSeason make a new one.
class SeasonPassTest : public StoreFixture {
 protected:
  // Steps 0 to 4 with 3 points each, one gold for the number of the step, and a bank of three steps.
  static std::string SeasonJson(const std::string& id, const std::string& changes = "") {
    std::string steps;
    // The numbers tell the rewards apart in a sum: step 2 gives 12 gold for free and 102 with the
    // premium. The first argument puts a comma before each step but the first.
    for (int i = 0; i <= 4; ++i)
      steps += Format(R"({0}{"step": {1}, "target": 3, "freeRewards": [{"key": "coin", "count": {2}}],
                      "premiumRewards": [{"key": "coin", "count": {3}}]})",
                      i ? "," : "", i, 10 + i, 100 + i);
    // At 250 coins a step, the limit of 800 leaves room for three whole bank steps, as 800 / 250
    // is 3.2.
    return Format(R"({"statusCode": 0, "userStatus": 0, "journeyPass": {"id": "{0}", "metaID": "sea",
        "bonusBank": {"milesPoint": 10, "bonusCoin": 250, "maxCollectCoin": 800}, "journeyPass": [{1}],
        "premiumRewards": {"logoFrameID": "gold", "usernameEffectID": "gold", "maxHealthBonus": 0},
        "end_time": "2030-01-31 00:00:00 +0000 UTC"{2}}})",
                  id, steps, changes);
  }

  // The backend is made after the start and the season is then fetched explicitly, so each test
  // begins with an answer that it knows.
  void StartSeason() {
    StartAtLevel(40);
    Backend = std::make_unique<FakeBackend>();
    Fetch(SeasonJson("first"));
    ASSERT_TRUE(Season());
  }
  // The answer stays in place after the call, so a later request by the game itself receives it
  // again.
  void Fetch(const std::string& answer) {
    Backend->Answer("journeyPassAction", answer);
    Send<RequestJourneyPassEventSendQuery>();
    World->Run(0.2);
  }
  // Replaces the first occurrence alone. If the text is not found, replace throws, so a changed
  // template cannot turn a case into one that tests nothing.
  static std::string Changed(std::string text, const std::string& from, const std::string& to) {
    return text.replace(text.find(from), from.size(), to);
  }
  static std::optional<JourneyPassEventData>& Season() { return SeasonSave::JourneyPassEventData; }
  static std::optional<JourneyPassEventData>& Previous() { return SeasonSave::PreviousJourneyPassEventData; }
  static JourneyPassEventManager& Pass() { return *JourneyPassEventManager::Instance(); }
  static void Join() {
    JourneyPassEventManager::SetTutorialShown();
    JourneyPassEventManager::Join();
  }
  static std::pair<int, int> State() {
    const JourneyPassEventStepMinifiedData state = Season()->GetCurrentStateMinifiedData();
    return {state.StepId, state.CollectedPoint};
  }

  static inline const DiffInfo Gift{DiffReason::daily_reward, DiffReasonAction::free_claim};
  std::unique_ptr<FakeBackend> Backend;
};

TEST_F(SeasonPassTest, PointsFlowOverTheStepsAndIntoTheBankOfPremiumPlayers) {
  StartSeason();
  EXPECT_EQ(Season()->GetUnClaimedRewardCount(), 1) << "step 0 is filled at once";
  EXPECT_FALSE(Pass().CanEarnPoint()) << "not joined yet";
  Join();
  const RecordedAnalytics analytics;
  const struct {
    int Gain;
    std::pair<int, int> State;
  } withoutPremium[] = {{2, {1, 2}}, {1, {2, 0}}, {8, {4, 2}}, {6, {4, 3}}, {6, {4, 3}}},
    bank[] = {{4, {5, 4}}, {7, {6, 1}}, {18, {7, 9}}, {5, {8, 10}}, {5, {8, 10}}};
  // Step 0 is full from the start, so points begin at step 1. After 2 and 1 it holds its 3 points
  // and the state moves to step 2. The next 8 fill steps 2 and 3 and leave 2 in step 4. Of the
  // following 6 one fits, and the rest is lost, because there is no bank without the premium.
  for (const auto& each : withoutPremium) {
    Pass().ProcessGainedPoints(each.Gain);
    EXPECT_EQ(State(), each.State) << "after " << each.Gain;
  }
  // One event for each of the steps 1 to 4; gains that complete no step send none.
  EXPECT_EQ(analytics.Named("event").size(), 4u);
  EXPECT_THAT(analytics.Named("event").front(),
              HasMembers(R"({"event_type": "journey_pass", "mission_id": 1, "mission_status": "finish",
                             "join_type": "free", "total_missions": 5, "backend_event_id": "first"})"));
  Season()->hasPremiumJourneyPass = true;
  // Bank steps take 10 points and are numbered from 5. The totals 4, 11 and 29 therefore stand at
  // 4 points of step 5, 1 of step 6 and 9 of step 7. At 29 the bank of 30 is not full, so the next
  // 5 are taken whole and make 34; the last 5 find it full and are dropped.
  for (const auto& each : bank) {
    Pass().ProcessGainedPoints(each.Gain);
    EXPECT_EQ(State(), each.State) << "after " << each.Gain << " in the bank";
  }
  EXPECT_EQ(Season()->bonusBankCollectedPoint, 34) << "a gain is taken whole while the bank is not full";
  // Five free rewards, four premium ones, as that of step 0 is not counted, and three bank steps.
  EXPECT_EQ(Season()->GetUnClaimedRewardCount(), 5 + 4 + 3);
}

TEST_F(SeasonPassTest, LevelsGivePointsByDifficultyAndTheBoostDoublesOnce) {
  using enum LevelDifficulty;
  StartSeason();
  Join();
  // The points add up to 1 + 2 + 3 + 6 = 12, exactly what steps 1 to 4 hold, so none of them is
  // lost at the end of the pass. A further case would need a longer season.
  const struct {
    LevelDifficulty Difficulty;
    bool IsBoosted;
    int Points;
  } cases[] = {{N, false, 1}, {H, false, 2}, {VH, false, 3}, {VH, true, 6}};
  int points = 0;
  for (const auto& each : cases) {
    if (each.IsBoosted) Send<RequestDoubleRewardsBoost>(10, std::optional<DiffInfo>(Gift), false);
    ASSERT_TRUE(StartLevel());
    // Set between start and win, because the points are given at the win.
    LevelManager::Instance()->CurrentLevel()->difficulty = each.Difficulty;
    Do("debug win");
    ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60));
    EXPECT_TRUE(Pass().CanPlayEarnAnimationAfterLevelFinished());
    ASSERT_TRUE(LeaveSuccessPanel());
    int shown = 0;
    // The callback of the animation must come once, and after it the level no longer counts as one
    // with points to show.
    Signals::Get<JourneyPassEventButtonEarnAnimationRequested>().Dispatch({this, [&shown] { ++shown; }});
    World->Run(1.5);
    EXPECT_EQ(shown, 1);
    EXPECT_FALSE(Pass().HasEarnedPointInThisLevel());
    int sum = 0;
    for (const auto& step : Season()->journeyPassEventStepDatas) sum += step.collectedPoint;
    EXPECT_EQ(sum, points += each.Points) << "case " << &each - cases;
  }
  LevelManager::SetLastWonLevelDifficulty(CI);
  EXPECT_FALSE(Pass().CanEarnPoint());
}

TEST_F(SeasonPassTest, AnswersRefreshTheSeasonAndBrokenOnesChangeNothing) {
  StartSeason();
  Join();
  Pass().ProcessGainedPoints(5);
  EXPECT_EQ(Season()->premiumRewards->maxHealthBonus, 8) << "0 stands for the default";
  // Replaces the limit from the answer: 4 steps of 250 give the 1000 coins expected below instead
  // of 800.
  Settings::JourneyPassTempBonusBankStageLimit = 4;
  // Lowers the target of step 2 from 3 to 1 and renames its free rewards so that they are missing.
  // The 5 points from before left 2 in that step, which now complete it without being cut to the
  // new target, and a bomb booster stands in for the missing reward.
  Fetch(
      Changed(SeasonJson("first"), "\"step\": 2, \"target\": 3, \"freeRewards\"", "\"step\": 2, \"target\": 1, \"x\""));
  const JourneyPassEventStepData& second = Season()->journeyPassEventStepDatas[2];
  EXPECT_TRUE(second.CanCollectFreeRewards() && second.collectedPoint == 2);
  EXPECT_THAT(second.freeRewards, ElementsAre(EventTypeAmount{EventRewardType::BombBooster, 1}));
  EXPECT_EQ(Season()->bonusBankMaxCollectCoin, 1000);

  Fetch(Changed(SeasonJson("first"), R"("freeRewards": [{"key": "coin")",
                R"("freeRewards": [{"key": "rockets", "count": 2}, {"key": "coin")"));
  EXPECT_THAT(Season()->journeyPassEventStepDatas[0].freeRewards,
              ElementsAre(EventTypeAmount{EventRewardType::Gold, 10}))
      << "an unknown reward is left out";

  const std::string before = Season()->ToString();
  // Spoils one member at a time, by an x in front of its name or, for the time zone, by removing
  // it. The answer carries another season id, so one that was accepted even in part would show in
  // the comparison.
  for (const char* member : {"\"id\"", "\"bonusBank\"", "\"journeyPass\": [", "\"premiumRewards\": {", "+0000 UTC"}) {
    Fetch(Changed(SeasonJson("second"), member, member[0] == '+' ? "" : "\"x" + std::string(member + 1)));
    EXPECT_EQ(TakeErrors().size(), 1u) << member;
    EXPECT_EQ(Season()->ToString(), before) << member;
  }
  std::string steps;
  // Puts 10,000 steps before the usual five; such an answer has to be refused as a whole.
  for (int i = 0; i < 10'000; ++i) steps += Format(R"({"step": {0}, "target": 1}, )", i);
  Fetch(Changed(SeasonJson("second"), "\"journeyPass\": [", "\"journeyPass\": [" + steps));
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("too many steps")));
  EXPECT_EQ(Season()->ToString(), before);
}

TEST_F(SeasonPassTest, ABackendThatHearsOfTheUnlockLateGivesTheSeasonAtTheNextLevel) {
  StartAtLevel(36);
  Backend = std::make_unique<FakeBackend>();
  // The check at the top of the second round shows that the first answer brought no season. No
  // request is sent by hand here: the level gained after each answer has to cause it.
  for (const std::string& answer : {std::string(R"({"statusCode": 1082})"), SeasonJson("first")}) {
    EXPECT_FALSE(Season());
    Backend->Answer("journeyPassAction", answer);
    GlobalSaveData::IncrementLevel();
    World->Run(1);
  }
  EXPECT_TRUE(Season());
}

TEST_F(SeasonPassTest, SurplusLivesGoAlsoWhenTheSeasonCannotBeFetched) {
  StartSeason();
  for (const bool isReachable : {true, false}) {
    // Without a connection no answer about the premium comes, and the two surplus lives have to go
    // all the same.
    Backend->IsReachable = isReachable;
    PlayerHealthSaveData::SetPlayerHealth(7);
    GameManager::CheckMaxHealth();
    World->Run(10);
    EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5);
  }
}

TEST_F(SeasonPassTest, ASeasonThatHasEndedAsksForAConnectionWhenItsButtonIsTapped) {
  StartSeason();
  Join();
  Backend->IsReachable = false;
  // An end in the past makes the button ask for a new season, which fails because the backend
  // cannot be reached.
  Season()->journeyPassEventFinishTime = Time::Utc() - std::chrono::minutes(1);
  Tap("MenuPanel/JourneyPassEventButton");
  EXPECT_TRUE(IsOpen("InternetNeededPopup"));
}

TEST_F(SeasonPassTest, AnOldSeasonIsPaidBeforeALaterAnswerBringsTheNext) {
  StartSeason();
  Fetch(SeasonJson("second"));
  EXPECT_FALSE(Previous()) << "a season that nobody joined leaves nothing behind";
  ASSERT_EQ(Season()->eventId, "second");
  Join();
  // Takes the one open reward, that of step 0, so the joined season can be replaced without
  // leaving a debt.
  Pass().ClaimAllRewards();
  Fetch(SeasonJson("another"));
  EXPECT_FALSE(Previous()) << "nothing is left to collect";
  ASSERT_EQ(Season()->eventId, "another");
  Join();
  // Six points fill steps 1 and 2. With step 0 this leaves 10 + 11 + 12 gold to be paid after the
  // season is gone.
  Pass().ProcessGainedPoints(6);
  Fetch(R"({"statusCode": 1082})");
  ASSERT_TRUE(Previous() && !Season());
  Fetch(SeasonJson("third"));
  EXPECT_FALSE(Season()) << "ignored while rewards wait";

  const int gold = Gold();
  Pass().CollectPreviousUnClaimRewards();
  EXPECT_EQ(Gold(), gold + 10 + 11 + 12);
  Send<UpdateGoldWidget>();  // as when the first coin lands
  World->Run(1);
  EXPECT_EQ(MainMenuPanel::Instance()->currencyHudWidget->goldAmount->text, std::to_string(Gold()));
  // With the old rewards collected, the game asks again and now accepts the third season, which
  // the backend still has as its answer.
  CollectRewards();
  EXPECT_EQ(Season()->eventId, "third");
  Restart();
  EXPECT_EQ(Gold(), gold + 10 + 11 + 12);
  EXPECT_FALSE(Previous());
}

TEST_F(SeasonPassTest, WhatIsClaimedIsSavedAndPaidOnce) {
  StartSeason();
  Join();
  Season()->hasPremiumJourneyPass = true;
  // 12 points fill steps 1 to 4, and the 25 beyond them complete two bank steps.
  Pass().ProcessGainedPoints(12 + 25);
  int gold = Gold();
  const RecordedAnalytics analytics;
  // The second round claims the same step again and must add nothing to the 11 + 101 gold.
  for (int i = 0; i < 2; ++i) {
    Signals::Get<JourneyPassEventFreeRewardsAreCollected>().Dispatch(Season()->journeyPassEventStepDatas[1]);
    Signals::Get<JourneyPassEventPremiumRewardsAreCollected>().Dispatch(Season()->journeyPassEventStepDatas[1]);
  }
  EXPECT_EQ(Gold(), gold += 11 + 101);
  // Pays a single bank step; the other one is left for ClaimAllRewards.
  Send<RequestJourneyPassEventBonusBankClaim>();
  EXPECT_EQ(Gold(), gold += 250);
  EXPECT_TRUE(analytics.EconomyAddsUp());
  Restart();
  ASSERT_EQ(Gold(), gold);
  // What is left is 49 gold from the free steps 0, 2, 3 and 4, 309 from the premium steps 2 to 4
  // and 250 from the bank, joined into one entry of 608.
  EXPECT_THAT(Pass().ClaimAllRewards(),
              ElementsAre(EventTypeAmount{EventRewardType::Gold, 10 + 12 + 13 + 14 + 102 + 103 + 104 + 250}));
  Restart();
  EXPECT_EQ(Gold(), gold + 10 + 12 + 13 + 14 + 102 + 103 + 104 + 250);
  EXPECT_EQ(Season()->GetUnClaimedRewardCount(), 0);
  EXPECT_TRUE(Pass().ClaimAllRewards().empty());
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(SeasonPassTest, APremiumThatIsKilledAtAnyMomentIsGrantedOnce) {
  // The moments range from the instant of payment to well after it, so that the kill can fall
  // between payment, grant and save.
  for (const float secondsAfterPayment : {0.0f, 0.02f, 0.05f, 0.3f, 2.0f}) {
    SCOPED_TRACE(secondsAfterPayment);
    StartSeason();
    PlayerHealthSaveData::SetPlayerHealth(5);
    // Rounds share the saved season, so the premium of the round before is taken back and that
    // state saved before the purchase.
    Season()->hasPremiumJourneyPass = Season()->hasPremiumStatusFromBackend = false;
    SaveManager::SaveAll();
    const RecordedAnalytics analytics;
    Signals::Get<RequestedJourneyPassEventPremiumPurchaseStartOperation>().Dispatch({});
    World->Run(0.5);
    Do("tap confirmPurchase");
    World->Run(secondsAfterPayment);
    Backend.reset();
    Restart();
    // Longer than one retry of the pending list, for the case that the payment was recorded but
    // not yet granted.
    World->Run(12);
    EXPECT_TRUE(JourneyPassEventManager::HasPremium());
    EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 8);
    EXPECT_TRUE(Pending().empty());
    EXPECT_TRUE(Season()->journeyPassEventStepDatas.front().premiumRewardsAreCollected);
    WaitForDisk();
    Kill();
  }
}

TEST_F(SeasonPassTest, APremiumBoughtOutOfMovesContinuesTheLevelAndIsPresentedAfterTheNextWin) {
  // Puts the banner of the season pass before the rescue offer, so that the panel shows the one to
  // be tapped.
  SetRemote("OfferBannersPriorities", R"({"JourneyPassOffer": 0, "RescueOffer": 1})");
  for (const bool isInStore : {false, true}) {
    SCOPED_TRACE(isInStore ? "in the store" : "by the banner");
    StartSeason();
    Join();
    Season()->hasPremiumJourneyPass = Season()->hasPremiumStatusFromBackend = false;
    Do("debug start DL3");
    Do("debug lose");
    ASSERT_TRUE(WaitFor("OutOfMovePanel"));
    if (isInStore) Tap("OutOfMovePanel/gold");
    Tap(isInStore ? "journey_pass/buy" : "season/activate");
    Buy("JourneyPassEventPremiumActivatePopup/popup/content/buy");
    ASSERT_TRUE(WaitForTurn());
    // The level was lost, so these moves come from the purchase. The presentation of the rewards
    // must not interrupt the level and follows after the win.
    EXPECT_EQ(LevelManager::Instance()->CurrentLevel()->RemainingMoveCount(), 5);
    EXPECT_TRUE(JourneyPassEventManager::HasPremium());
    EXPECT_FALSE(IsOpen("JourneyPassEventPremiumRewardsPopup") || IsOpen("OutOfMovePanel") || IsOpen("StorePopup"));

    Do("debug win");
    ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60));
    ASSERT_TRUE(LeaveSuccessPanel());
    ASSERT_TRUE(World->RunUntil([] { return IsOpen("JourneyPassEventPremiumRewardsPopup"); }, 20));
    World->Run(1);
    Tap("JourneyPassEventPremiumRewardsPopup/claim");
    EXPECT_TRUE(World->RunUntil([] { return !UIFrameHelper::UIFrame->IsBlocked(); }, 30));
    Backend.reset();
    WaitForDisk();
    Kill();
  }
}

TEST_F(SeasonPassTest, APremiumBoughtWithoutLivesIsPresentedOnTheHomePage) {
  SetRemote("OfferBannersPriorities", R"({"JourneyPassOffer": 0, "RescueOffer": 1})");
  constexpr const char *StartPopup = "LevelStartPopup_WinStreak_Variant_New",
                       *Presentation = "JourneyPassEventPremiumRewardsPopup";
  // The two ways lie over different screens: the popup that starts a level and the panel of a lost
  // one. Either has to be gone before the home page presents the premium.
  for (const bool isLevelLost : {false, true}) {
    SCOPED_TRACE(isLevelLost ? "in the store, over a lost level" : "by the banner, over the popup of the level");
    Backend.reset();
    Kill();
    StartSeason();
    Join();
    Season()->hasPremiumJourneyPass = Season()->hasPremiumStatusFromBackend = false;
    if (isLevelLost) ASSERT_TRUE(StartLevel());
    Do("debug lives 0");
    if (isLevelLost) {
      Game().OnLevelFailed(true);
      World->Run(1);
      Tap("GameFailPanel/confirm");
      Tap("NoMoreLivesPopup/gold");
      Tap("journey_pass/buy");
    } else {
      Tap("MenuPanel/play");
      Tap("confirm");
      ASSERT_TRUE(IsOpen(StartPopup));
      Tap("season/activate");
    }
    Buy("JourneyPassEventPremiumActivatePopup/popup/content/buy");
    if (isLevelLost) {
      EXPECT_FALSE(IsOpen(Presentation));
      // The purchase in the store leaves the lost level standing; the way home starts with this
      // tap.
      Tap("GameFailPanel/close");
    }
    EXPECT_TRUE(World->RunUntil([&] { return IsOpen(Presentation); }, 20));
    EXPECT_FALSE(IsOpen(StartPopup) || IsOpen("NoMoreLivesPopup"));
    World->Run(1);
    Tap("JourneyPassEventPremiumRewardsPopup/claim");
    // After a lost level, the other automatic popups follow instead.
    EXPECT_EQ(World->RunUntil([] { return IsOpen("JourneyPassEventPopup"); }, 30), !isLevelLost);
    WaitForDisk();
  }
}

TEST_F(SeasonPassTest, ThePremiumPopupOfASeasonThatHasEndedSaysSo) {
  StartSeason();
  Join();
  Signals::Get<RequestShowJourneyPassEventActivatePremiumPopup>().Dispatch(
      std::make_shared<JourneyPassEventPremiumActivatePopupProperties>(Action<bool>(), Action<bool>()));
  World->Run(1);
  // The season ends while the popup is open, so its buy button has to check the time again instead
  // of relying on the check at opening.
  Season()->journeyPassEventFinishTime = TimeManager::GetSystemTime();
  Do("tap JourneyPassEventPremiumActivatePopup/popup/content/buy");
  EXPECT_TRUE(UIFrameHelper::UIFrame->infoDialog->IsEnabled());
}

TEST_F(SeasonPassTest, AnAnswerDuringAPurchaseWaitsAndThePremiumGoesToTheSeasonThatItNames) {
  for (const bool isOver : {false, true}) {
    Backend.reset();
    Kill();
    StartSeason();
    Join();
    Season()->hasPremiumJourneyPass = Season()->hasPremiumStatusFromBackend = false;
    std::vector<bool> results;
    const auto onResult = [&](bool isSuccess) { results.push_back(isSuccess); };
    Signals::Get<RequestedJourneyPassEventPremiumPurchaseStartOperation>().Dispatch({this, onResult});
    World->Run(0.5);
    Fetch(SeasonJson(isOver ? "second" : "first"));
    // The answer has arrived, but it may not replace the season while a purchase for it is open.
    // When the purchase ends, the first round keeps its season and succeeds; in the second the
    // season gives way and the result is false.
    EXPECT_EQ(Season()->eventId, "first");
    Do("tap confirmPurchase");
    WaitForDisk();
    EXPECT_THAT(results, ElementsAre(!isOver));
    EXPECT_EQ(JourneyPassEventManager::HasPremium(), !isOver);
  }
  ASSERT_TRUE(Previous());
  EXPECT_FALSE(Previous()->hasPremiumJourneyPass);
  World->Run(11);
  EXPECT_THAT(Pending(), ElementsAre("journey_pass")) << "there is no season yet";
  // Stands in for collecting the old rewards. While they wait a new season is refused, and without
  // a season the paid premium has to stay pending.
  Previous().reset();
  Fetch(SeasonJson("second"));
  World->Run(11);
  EXPECT_TRUE(Pending().empty() && Season()->hasPremiumJourneyPass);
}

TEST_F(SeasonPassTest, ADoubleBoostFromAStepShowsOnTheHomePage) {
  StartSeason();
  Join();
  Pass().ProcessGainedPoints(3);
  JourneyPassEventStepData& step = Season()->journeyPassEventStepDatas[1];
  // Step 1 is completed by the 3 points above. Its reward is exchanged in the saved season itself,
  // and the signal then carries the changed step.
  step.freeRewards = {{EventRewardType::DoubleBoosterTimed, 900}};
  Signals::Get<JourneyPassEventFreeRewardsAreCollected>().Dispatch(step);
  EXPECT_TRUE(MainMenuPanel::Instance()->playButtonContainer->doubleBoostContainer->IsActive());
}

}  // namespace
