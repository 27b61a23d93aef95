/*
 * Checks that a reward claimed from a backend is granted once or not at all, whatever becomes of
 * the request. The two fake sources put each question and its callback into the static lists of
 * Asked, and the test answers them in order with yes, no or nothing, where nothing stands for a
 * lost answer. The fixture writes input blocking, payment, report and popup into Steps, so one
 * comparison covers what happened and in which order. Between answers the test has to let the
 * world run, since repeated questions come only with time.
 */
#include "RewardsTest.h"
#include "app/game/SceneReload.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/StaticOwner.h"
#include "meta/rewards/RewardClaim.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "support/FakeBackend.h"
#include "support/FullDisk.h"
#include "ui/hud/CurrencyHudWidget.h"
#include "ui/menu/home/MainMenuPanel.h"

using testing::ElementsAre;

namespace {

// A feature whose answers the test gives. `findOut` is only asked by the claims of the second source.
struct Asked {
  // Static because the sources outlive each test, so SetUp has to empty both lists.
  static inline std::vector<std::string> Questions;
  static inline std::vector<Action<ClaimAnswer>> Answers;

  // The question's text ends with the reward's name, so claim "1" gives "ask 1" or "look 1".
  static ClaimSource::Ask Note(const char* question) {
    return [question](const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer) {
      Questions.push_back(question + claim.reward);
      Answers.push_back(onAnswer);
    };
  }
};
const ClaimSource Blind("test_blind", Asked::Note("ask "));
// The second callback finds out whether the reward still waits: false means that it does, true
// that it is gone. Blind has no such callback, so after a lost answer it can only ask again.
const ClaimSource Seeing("test_seeing", Asked::Note("ask "), Asked::Note("look "));

// Collects the log lines in memory and gives the same answer for every claim when asked whether it
// was granted already.
struct LoggingBackend : FakeBackend {
  void RequestAppendToBackendLogFile(const std::string& text) override { Lines += text; }
  bool IsClaimGranted(const std::string&) const override { return HasOtherDeviceGranted; }
  std::string Lines;
  bool HasOtherDeviceGranted = false;
};

class RewardClaimTest : public RewardsTest {
 protected:
  void SetUp() override {
    RewardsTest::SetUp();
    Asked::Questions.clear();
    Asked::Answers.clear();
    Listen();
  }
  void Listen() {
    Signals::Get<UIManagerChangeUserInputBlocking>().AddListener(this,
                                                                 [this](const std::string& requester, bool blocks) {
                                                                   // Other parts of the game may block input as well,
                                                                   // so only the requester named in Claim is recorded.
                                                                   if (requester == "Race")
                                                                     Steps.push_back((blocks ? "+" : "-") + requester);
                                                                 });
    Signals::Get<RequestShowMenuRewardsDataImmediate>().AddListener(
        this, [this](const MenuRewardsDatas& datas, const Action<>&) {
          // A reward shown without a popup is recorded as "coins", because the cast then gives
          // null.
          const auto* popup = dynamic_cast<const PopupRewardEarnData*>(datas.at(0).get());
          Steps.push_back(popup ? popup->ShowProperties.Title : "coins");
        });
  }

  RewardClaim Claim(const ClaimSource& source, const char* reward = "1") {
    return {.source = source.Name,
            .reward = reward,
            .grants = {{{{EventRewardType::Gold, 250}, {EventRewardType::RocketBooster, 2}},
                        {DiffReason::badge_event, DiffReasonAction::badge_event_earn},
                        "badge_race"}},
            .popup = {.Title = "Rewards"},
            .requester = "Race",
            .onPaid = {this, [this] { Steps.push_back("paid"); }}};
  }
  Action<bool> Report() {
    return {this, [this](bool isPaid) { Steps.push_back(isPaid ? "yes" : "no"); }};
  }
  bool WaitForQuestion(double seconds = 10) {
    return World->RunUntil([] { return !Asked::Answers.empty(); }, seconds);
  }
  // Answers the oldest open question.
  void Answer(ClaimAnswer answer) {
    ASSERT_TRUE(WaitForQuestion());
    // Copied and removed before the call, because the answer can lead to a new question at once,
    // which would change the list that holds the callback.
    const Action<ClaimAnswer> onAnswer = Asked::Answers.front();
    Asked::Answers.erase(Asked::Answers.begin());
    onAnswer(answer);
  }
  void CollectPopup() {
    // Taps at most 20 times, half a second apart, so a popup that does not close fails the check
    // below instead of hanging the test.
    for (int taps = 0; taps < 20 && IsOpen("BaseRewardEarnPopup"); ++taps) {
      Do("key back");
      World->Run(0.5);
    }
    EXPECT_FALSE(IsOpen("BaseRewardEarnPopup"));
  }
  std::vector<std::string> TakeSteps() { return std::exchange(Steps, {}); }
  std::vector<std::string> TakeQuestions() { return std::exchange(Asked::Questions, {}); }
  static int Gold() { return GlobalSaveData::PlayerGold(); }

  LoggingBackend Backend;
  std::vector<std::string> Steps;
};

TEST_F(RewardClaimTest, OnlyAnAcceptedClaimIsGrantedShownAndLogged) {
  const int before = Gold();
  ClaimReward(Claim(Blind), Report());
  EXPECT_THAT(TakeSteps(), ElementsAre("+Race"));
  Answer(false);
  EXPECT_THAT(TakeSteps(), ElementsAre("-Race", "no"));
  EXPECT_EQ(Gold(), before);
  EXPECT_EQ(Backend.Lines, "");
  EXPECT_FALSE(IsClaimOpen(Blind.Name, "1"));

  RewardClaim claim = Claim(Blind);
  claim.grants[0].logsBackendNames = true;
  ClaimReward(claim, Report());
  Answer(true);
  // The order matters: the reward is paid before input is free again, and the caller hears of it
  // before the popup shows.
  EXPECT_THAT(TakeSteps(), ElementsAre("+Race", "paid", "-Race", "yes", "Rewards"));
  EXPECT_EQ(Gold(), before + 250);
  EXPECT_THAT(Backend.Lines, testing::StartsWith("coin/badge_race/250/"));
  EXPECT_THAT(Backend.Lines, testing::HasSubstr("\nrocketBooster/badge_race/2/"));
}

// Each row is a way from the first answer to the end, with the questions that are asked on it.
TEST_F(RewardClaimTest, EveryWayEndsWithOneGrantOrNone) {
  constexpr ClaimAnswer lost = std::nullopt;
  // A refusal has different meanings. After a lost answer, Blind takes it as a sign that the first
  // request was paid, and grants. Seeing looks first: in the fifth row the answer is lost, the
  // reward is gone, and so it is granted without a second "ask 1".
  const struct {
    const char* Name;
    const ClaimSource& Source;
    std::vector<ClaimAnswer> Answers;
    std::vector<std::string> Questions;  // the state is read once more after an answer that has changed it
    int Grants;
  } cases[] = {
      {"lost, then refused because it was paid", Blind, {lost, false}, {"ask 1", "ask 1"}, 1},
      {"lost twice, then paid", Blind, {lost, lost, true}, {"ask 1", "ask 1", "ask 1"}, 1},
      {"refused", Seeing, {false, lost}, {"ask 1", "look 1"}, 0},
      {"refused, because another device was paid", Seeing, {false, true}, {"ask 1", "look 1"}, 1},
      {"lost, and gone", Seeing, {lost, true}, {"ask 1", "look 1"}, 1},
      {"an error, and it still waits", Seeing, {lost, false, true, lost}, {"ask 1", "look 1", "ask 1", "look 1"}, 1},
      {"no network for a while", Seeing, {lost, lost, lost, true}, {"ask 1", "look 1", "look 1", "look 1"}, 1},
      {"refused for now, though it waits",
       Seeing,
       {lost, false, false, false, false, true, lost},
       {"ask 1", "look 1", "ask 1", "look 1", "look 1", "ask 1", "look 1"},
       1},
  };
  for (const auto& row : cases) {
    SCOPED_TRACE(row.Name);
    const int before = Gold();
    ClaimReward(Claim(row.Source), Report());
    for (const ClaimAnswer answer : row.Answers) {
      // Questions may be repeated after growing pauses of the game's time, so this waits longer
      // than Answer does by itself.
      ASSERT_TRUE(WaitForQuestion(60));
      Answer(answer);
    }
    EXPECT_EQ(TakeQuestions(), row.Questions);
    // The questions were taken above, so one that is asked in this minute would show up in the now
    // empty list.
    World->Run(60);
    EXPECT_THAT(Asked::Questions, testing::IsEmpty());
    // All rows share one save, so the gold is compared with its value at the start of the row.
    EXPECT_EQ(Gold() - before, 250 * row.Grants);
    CollectPopup();
  }
}

TEST_F(RewardClaimTest, WhatAnotherDeviceHasGrantedIsNotGrantedAgain) {
  // From here on the backend reports the claim as granted, so even a reward that is gone, or an
  // accepted claim, must add no gold and no "paid".
  Backend.HasOtherDeviceGranted = true;
  const int before = Gold();
  for (const ClaimAnswer answer : {ClaimAnswer(false), ClaimAnswer()}) {
    ClaimReward(Claim(Seeing), Report());
    Answer(answer);
    Answer(true);  // the reward no longer waits
    World->Run(60);
    EXPECT_THAT(TakeSteps(), ElementsAre("+Race", "-Race", "no"));
    EXPECT_FALSE(IsClaimOpen(Seeing.Name, "1"));
  }
  ClaimReward(Claim(Seeing), Report());
  Answer(true);  // the backend was restored from a backup, and pays again
  EXPECT_THAT(TakeSteps(), ElementsAre("+Race", "-Race", "no"));
  EXPECT_EQ(Gold(), before);
}

TEST_F(RewardClaimTest, AReloadOrAKillOnlyDelaysTheReward) {
  const int before = Gold();
  ClaimReward(Claim(Seeing));
  // The claim is open while the scene is replaced, and its answer arrives afterwards.
  Engine::Loop::Of<SceneReload>().Begin();
  World->Run(1);
  Answer(true);
  ASSERT_TRUE(WaitFor("BaseRewardEarnPopup")) << "the player sees it when the menu is back";
  EXPECT_EQ(Gold(), before + 250);

  ClaimReward(Claim(Blind, "2"));
  World->Run(0.1);  // the claim is on the disk before the request leaves
  Kill();
  // These callbacks belong to the game that was killed. If they stayed, the wait below would end
  // at once without a question from the new one.
  Asked::Answers.clear();
  ASSERT_TRUE(Begin());
  ASSERT_TRUE(WaitForQuestion());
  // Read again after the restart, so that only the effect of the answer is measured.
  const int restarted = Gold();
  // The request had left before the kill, so a refusal now means that it was paid then, and the
  // gold is granted.
  Answer(false);
  EXPECT_EQ(Gold(), restarted + 250);
}

TEST_F(RewardClaimTest, SeveralClaimsAreGrantedTogether) {
  const int before = Gold();
  RewardClaim last = Claim(Seeing, "3");
  int ends = 0;
  // Set on the claim that is refused in the end, to show that the callback does not depend on that
  // claim's own reward.
  last.onShown = {this, [&ends] { ++ends; }};
  ClaimRewards({Claim(Seeing, "1"), Claim(Seeing, "2"), last}, Report());
  Answer(true);
  // An empty answer counts as lost, so the second claim is neither paid nor refused yet, and
  // nothing is granted until its state is known.
  Answer({});
  EXPECT_EQ(Gold(), before) << "one answer is missing";
  Answer(false);
  EXPECT_EQ(Gold(), before);
  Answer(true);   // what became of the second one
  Answer(false);  // the third one still waits
  // Two payments, but one block of input, one report and one popup for the whole group. The gold
  // rises by 2 * 250.
  EXPECT_THAT(TakeSteps(), ElementsAre("+Race", "paid", "paid", "-Race", "yes", "Rewards"));
  EXPECT_EQ(Gold(), before + 500);
  ASSERT_TRUE(WaitFor("BaseRewardEarnPopup"));
  Signals::Get<UpdateGoldWidget>().Dispatch();  // as when the first coin lands
  World->Run(1.1);
  EXPECT_EQ(MainMenuPanel::Instance()->currencyHudWidget->goldAmount->text, std::to_string(Gold()));
  CollectPopup();
  EXPECT_TRUE(World->RunUntil([&] { return ends == 1; }, 20))
      << "though the claim that has brought the callback was refused";
}

TEST_F(RewardClaimTest, InputIsFreeAgainWhenTheRequestEndsWithoutAnAnswer) {
  ClaimReward(Claim(Blind));
  ASSERT_TRUE(WaitForQuestion());
  // Destroys the callback without calling it. That alone has to release the input, or the player
  // could not tap anything any more.
  Asked::Answers.clear();
  EXPECT_THAT(TakeSteps(), ElementsAre("+Race", "-Race"));
}

// It would be paid, and forgotten with the end of the game.
TEST_F(RewardClaimTest, NothingIsAskedForWhileTheClaimCannotBeSaved) {
  const int before = Gold();
  for (const ClaimSource* source : {&Blind, &Seeing}) {
    SCOPED_TRACE(source->Name);
    // Writes what is already waiting to be saved, so that the claim is what meets the full disk.
    SaveManager::SaveAll();
    {
      // The inner scope frees the disk again at its end, before the wait for the question.
      const FullDisk disk(1);
      ClaimReward(Claim(*source), Report());
      World->Run(20);
      EXPECT_THAT(TakeSteps(), ElementsAre("+Race", "-Race", "no"));
      EXPECT_THAT(Asked::Questions, testing::IsEmpty());
    }
    // Nobody claims again here: the claim that was reported as "no" is asked for by itself once it
    // can be saved.
    ASSERT_TRUE(WaitForQuestion(120));
    EXPECT_THAT(TakeQuestions(), ElementsAre("ask 1"));
    Answer(false);  // and it was never paid before
    // After a refusal Seeing also looks, and false says that the reward still waits, so it was not
    // paid.
    if (source == &Seeing) Answer(false);
    World->Run(60);
    EXPECT_EQ(Gold(), before);
    EXPECT_FALSE(IsClaimOpen(source->Name, "1"));
  }
  TakeErrors();
}

}  // namespace
