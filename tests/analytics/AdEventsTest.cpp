// What the analytics service gets to know about ads.
#include "engine/data/Kinds.h"
#include "engine/device/Ads.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AdEventTuples.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/services/AdManager.h"
#include "support/GameTest.h"
#include "support/RecordedAnalytics.h"

namespace {

using AdEventsTest = GameTest;
using testing::ElementsAre;

// Calls the platform directly, without the ad manager, so the events are expected in the order of
// these calls.
TEST_F(AdEventsTest, EachStepOfAnAdBecomesAnEvent) {
  RecordedAnalytics analytics;
  const auto platform = Engine::Kinds<AnalyticsPlatformBase>::Make("Tallymetric");
  AdSuccessEvent shown;
  shown.AdEventName = "shown";
  shown.AdType = AdType::Rewarded;
  shown.AdName = "moves";
  AdErrorEvent failed;
  failed.AdEventName = "no_fill";
  failed.AdErrorCode = 3;
  platform->LogRewardedAdLoadRequestedEvent();
  platform->LogRewardedAdShownEvent(shown);
  platform->LogRewardedAdShowFailedEvent(failed);
  // The other two arguments are empty, so the expected name "ad_expired" and code 6 follow from
  // the playback result.
  platform->LogAudioAdCompletedFail({}, AudioAdPlaybackResult::AdExpired, {});
  // ElementsAre below accepts exactly four events, so a level event under the name "log" would
  // fail the test.
  platform->LogLevelEvent(2, "level", "session", LevelStatus::Success, 1, {});  // this game sends its own
  // Members of the shown ad that were left unset are still expected, as empty texts and a cpm of
  // 0.
  EXPECT_THAT(
      analytics.Named("log"),
      ElementsAre(HasMembers(R"({"log_type": "rewarded_ad_load_requested"})"),
                  HasMembers(R"({"log_type": "ad_success", "message": {"ad_type": "rewarded", "ad_name": "moves",
                     "screen_name": "", "network": "", "instance_id": "", "instance_name": "",
                     "ad_success_name": "shown", "cpm": 0, "cpm_currency": ""}})"),
                  HasMembers(R"({"log_type": "ad_error"})"),
                  HasMembers(R"({"log_type": "audio_ad_error", "message": {"ad_type": "rewarded", "ad_name": "",
                     "ad_error_name": "ad_expired", "ad_error_code": 6}})")));
}

// Goes the whole way from ShowRewarded through the ad manager to the recorded events, so both
// managers have to be initialized first.
TEST_F(AdEventsTest, ARewardedAdIsReportedFromItsBeginningToItsEnd) {
  RecordedAnalytics analytics;
  MarketingSDK::Analytics().Initialize({}, false, {});
  MarketingSDK::Ads().Initialize({}, false, {});
  World->Run(0.1);
  // With asksPlayer set, an ad stays open until the test ends it through Finish, whose argument
  // decides about the reward.
  Engine::Ads::Current().asksPlayer = true;
  // The watched ad gives shown, reward earned and closed, the other one just shown and closed:
  // five steps in all.
  for (const bool isWatched : {true, false}) {
    MarketingSDK::Ads().ShowRewarded({}, "piggy_bank", "popup");
    World->Run(0.1);
    Engine::Ads::Current().Finish(isWatched);
  }
  Engine::Ads::Current().asksPlayer = false;  // there is no ad to show
  // This third call must add no step: the five that are expected below belong to the two ads
  // before it.
  MarketingSDK::Ads().ShowRewarded({}, "piggy_bank", "popup");
  World->Run(0.1);
  std::vector<std::string> steps;
  for (const Engine::JsonValue& event : analytics.Named("log")) {
    // Each step has to carry the ad name and the screen that were given to ShowRewarded.
    EXPECT_THAT(event["message"], HasMembers(R"({"ad_name": "piggy_bank", "screen_name": "popup"})"));
    steps.push_back(*event["message"]["ad_success_name"].AsText());
  }
  EXPECT_THAT(steps, ElementsAre("rewarded_ad_shown", "rewarded_ad_reward_earned", "rewarded_ad_closed",
                                 "rewarded_ad_shown", "rewarded_ad_closed"));
}

TEST_F(AdEventsTest, ABannerIsNamedAfterItsScreen) {
  RecordedAnalytics analytics;
  const auto platform = Engine::Kinds<AnalyticsPlatformBase>::Make("Tallymetric");
  // The ad takes its name from the screen, and both are written in snake case: "MainMenu" becomes
  // "main_menu".
  platform->LogBannerAdImpressionEvent("", "", "MainMenu", {.Revenue = 0.5, .NetworkName = "net"});
  // Without a screen the ad is called "default" while screen_name stays empty, and a negative
  // revenue is reported as 0.
  platform->LogBannerAdImpressionEvent("", "", "", {.Revenue = -0.5, .NetworkName = "net"});
  EXPECT_THAT(analytics.Named("ad_impression"),
              ElementsAre(HasMembers(R"({"ad_name": "main_menu", "screen_name": "main_menu", "cpm": 0.5})"),
                          HasMembers(R"({"ad_name": "default", "screen_name": "", "cpm": 0})")));
}

TEST_F(AdEventsTest, ParametersOfAnAdWithoutValuesAreEmpty) {
  using namespace Brivanta::MarketingSDK::Core::Utilities::Analytics;
  // Contains asks for one matching pair, so further parameters can be added without breaking this
  // test.
  EXPECT_THAT(Utils::CreateAdSuccessEventTuple({}),
              testing::Contains(std::pair<std::string, AnalyticsValue>("Revenue", 0.0)));
  EXPECT_THAT(Utils::CreateAdErrorEventTuple({}),
              testing::Contains(std::pair<std::string, AnalyticsValue>("InstanceId", "")));
}

}  // namespace
