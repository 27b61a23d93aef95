// What the analytics service gets to know about ads.
#include "engine/data/Kinds.h"
#include "sdk/core/analytics/AdEventTuples.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "support/GameTest.h"
#include "support/RecordedAnalytics.h"

namespace {

using AdEventsTest = GameTest;
using testing::ElementsAre;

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
  platform->LogAudioAdCompletedFail({}, AudioAdPlaybackResult::AdExpired, {});
  platform->LogLevelEvent(2, "level", "session", LevelStatus::Success, 1, {});  // this game sends its own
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

TEST_F(AdEventsTest, ABannerIsNamedAfterItsScreen) {
  RecordedAnalytics analytics;
  const auto platform = Engine::Kinds<AnalyticsPlatformBase>::Make("Tallymetric");
  platform->LogBannerAdImpressionEvent("", "", "MainMenu", {.Revenue = 0.5, .NetworkName = "net"});
  platform->LogBannerAdImpressionEvent("", "", "", {.Revenue = -0.5, .NetworkName = "net"});
  EXPECT_THAT(analytics.Named("ad_impression"),
              ElementsAre(HasMembers(R"({"ad_name": "main_menu", "screen_name": "main_menu", "cpm": 0.5})"),
                          HasMembers(R"({"ad_name": "default", "screen_name": "", "cpm": 0})")));
}

TEST_F(AdEventsTest, ParametersOfAnAdWithoutValuesAreEmpty) {
  using namespace Brivanta::MarketingSDK::Core::Utilities::Analytics;
  EXPECT_THAT(Utils::CreateAdSuccessEventTuple({}),
              testing::Contains(std::pair<std::string, AnalyticsValue>("Revenue", 0.0)));
  EXPECT_THAT(Utils::CreateAdErrorEventTuple({}),
              testing::Contains(std::pair<std::string, AnalyticsValue>("InstanceId", "")));
}

}  // namespace
