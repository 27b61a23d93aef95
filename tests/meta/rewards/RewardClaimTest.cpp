#include "RewardsTest.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "meta/rewards/RewardClaim.h"
#include "player/GlobalSaveData.h"
#include "support/FakeBackend.h"

using testing::ElementsAre;

namespace {

struct LoggingBackend : FakeBackend {
  void RequestAppendToBackendLogFile(const std::string& text) override { Lines += text; }
  std::string Lines;
};

class RewardClaimTest : public RewardsTest {
 protected:
  void SetUp() override {
    RewardsTest::SetUp();
    Signals::Get<UIManagerChangeUserInputBlocking>().AddListener(
        &Owner,
        [this](const std::string& requester, bool blocks) { Steps.push_back((blocks ? "+" : "-") + requester); });
    Signals::Get<RequestShowMenuRewardsDataImmediate>().AddListener(
        &Owner, [this](const MenuRewardsDatas& datas, const Action<>&) {
          Steps.push_back(static_cast<PopupRewardEarnData&>(*datas.at(0)).ShowProperties.Title);
        });
  }

  RewardClaim Claim() {
    return {.id = "race",
            .requester = "Race",
            .rewards = {{EventRewardType::Gold, 250}, {EventRewardType::RocketBooster, 2}},
            .diffInfo = {DiffReason::badge_event, DiffReasonAction::badge_event_earn},
            .popup = {.Title = "Rewards"},
            .logSource = "badge_race",
            .send = {&Owner, [this](const Action<ClaimAnswer>& answer) { Answer = answer; }},
            .onAnswered = {&Owner, [this](bool isAccepted) { Steps.push_back(isAccepted ? "accepted" : "refused"); }}};
  }

  LoggingBackend Backend;
  Tracked Owner;
  std::vector<std::string> Steps;
  Action<ClaimAnswer> Answer;
};

TEST_F(RewardClaimTest, OnlyAnAcceptedClaimIsGrantedShownAndLogged) {
  const auto gold = [] { return GlobalSaveData::PlayerGold(); };
  const int before = gold();
  ClaimReward(Claim());
  EXPECT_THAT(Steps, ElementsAre("+Race"));
  Answer(false);
  EXPECT_THAT(Steps, ElementsAre("+Race", "-Race", "refused"));
  EXPECT_EQ(gold(), before);
  EXPECT_EQ(Backend.Lines, "");

  Steps.clear();
  ClaimReward(Claim());
  Answer(true);
  EXPECT_THAT(Steps, ElementsAre("+Race", "-Race", "accepted", "Rewards"));
  EXPECT_EQ(gold(), before + 250);
  EXPECT_THAT(Backend.Lines, testing::StartsWith("Gold/badge_race/250/"));
  EXPECT_THAT(Backend.Lines, testing::HasSubstr("\nRocketBooster/badge_race/2/"));

  Backend.Lines.clear();
  RewardClaim claim = Claim();
  claim.logsBackendNames = true;
  ClaimReward(claim);
  Answer(true);
  EXPECT_THAT(Backend.Lines, testing::StartsWith("coin/badge_race/250/"));
}

TEST_F(RewardClaimTest, AnUnansweredClaimIsGrantedOnceItIsKnownToBePaid) {
  const auto end = [this](const std::string& what) {
    if (what == "refused again")
      ClaimReward(Claim()), Answer(false);
    else if (what == "repeated")
      RepeatClaim("race", Claim().send), Answer(true);
    else
      SettleClaim("race", what == "waiting");
    Answer = {};
  };
  for (const auto& [answer, what, reward] : {std::tuple(ClaimAnswer(), "gone", 250),
                                             {ClaimAnswer(), "waiting", 0},
                                             {ClaimAnswer(), "refused again", 250},
                                             {ClaimAnswer(), "repeated", 250},
                                             {ClaimAnswer(false), "gone", 0},
                                             {ClaimAnswer(false), "refused again", 0},
                                             {ClaimAnswer(true), "refused again", 250}}) {
    const int before = GlobalSaveData::PlayerGold();
    ClaimReward(Claim());
    SettleClaim("race", false);
    EXPECT_EQ(GlobalSaveData::PlayerGold(), before) << "the answer may still come";
    Answer(answer);
    Answer = {};
    end(what);
    SettleClaim("race", false);
    EXPECT_EQ(GlobalSaveData::PlayerGold(), before + reward) << what;
  }
}

TEST_F(RewardClaimTest, SeveralClaimsAreGrantedTogetherAndTheRestIsSettledLater) {
  std::vector<RewardClaim> claims;
  std::vector<Action<ClaimAnswer>> answers;
  for (const char* id : {"race/1", "race/2", "race/3", "race/4"}) {
    claims.push_back(Claim());
    claims.back().id = id;
    claims.back().send = {&Owner, [&answers](const Action<ClaimAnswer>& answer) { answers.push_back(answer); }};
  }
  const auto gold = [before = GlobalSaveData::PlayerGold()] { return GlobalSaveData::PlayerGold() - before; };
  ClaimRewards(claims, claims.back().onAnswered);
  CorrectClaim("race/1", {{EventRewardType::Gold, 70}});
  answers[0](true);
  answers[1](false);
  answers[2]({});
  SettleClaims("race/", {"race/1", "race/3"});
  EXPECT_EQ(gold(), 0) << "the last answer is missing";
  answers[3](true);
  EXPECT_THAT(Steps, ElementsAre("+Race", "-Race", "accepted", "Rewards"));
  EXPECT_EQ(gold(), 70 + 250);

  answers.clear();
  EXPECT_TRUE(SettleClaims("race/", {"race/1", "race/2", "race/3"}));
  EXPECT_EQ(gold(), 70 + 250 + 250) << "only the third one was open";
  EXPECT_FALSE(SettleClaims("race/", {"race/3"}));
}

TEST_F(RewardClaimTest, TheEndOfThePopupIsToldWhicheverClaimWasPaid) {
  for (const auto& [first, second] : {std::pair(true, false), {false, true}}) {
    Action<ClaimAnswer> answer;
    int ends = 0;
    RewardClaim other = Claim(), last = Claim();
    other.id = "other";
    other.rewards = last.rewards = {};
    other.send = {&Owner, [&answer](const Action<ClaimAnswer>& onAnswer) { answer = onAnswer; }};
    last.onShown = {&Owner, [&ends] { ++ends; }};
    ClaimRewards({other, last}, {});
    Answer(second);
    answer(first);
    EXPECT_EQ(ends, 1) << first;
  }
}

TEST_F(RewardClaimTest, InputIsFreeAgainWhenTheRequestEndsWithoutAnAnswer) {
  ClaimReward(Claim());
  Answer = {};
  EXPECT_THAT(Steps, ElementsAre("+Race", "-Race"));
}

}  // namespace
