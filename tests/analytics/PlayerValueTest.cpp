#include "analytics/PlayerValueSystem.h"
#include "engine/device/Calls.h"
#include "engine/frame/SteppedClock.h"
#include "engine/objects/Object.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/services/AdManager.h"
#include "support/GameTest.h"
#include "support/RecordedAnalytics.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> tracked;

struct Attribution : AppTrackingPlatformBase {
  std::string PlatformID() const override { return "Test"; }
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void TrackEvent(const std::string& event, const std::optional<Params>& params) override {
    // An event with params is stored as its name and quantity, such as "retainedPlayerD1 1", one
    // without params as its name alone.
    tracked.push_back(event + (params ? " " + params->at("af_quantity") : ""));
  }
};

class PlayerValueTest : public GameTest {
 protected:
  PlayerValueTest() {
    // The swap parks the installed kinds in the empty member, so the kind registered next is the
    // only one AppTracking can find. The destructor swaps them back.
    std::swap(Engine::Kinds<AppTrackingPlatformBase>::All(), _installed);
    const Engine::RegisterKind<AppTrackingPlatformBase, Attribution> kind("Test");
    tracked.clear();
    MarketingSDK::AppTracking().Initialize({}, false, {});
    PlayerValueSystem::SetSkanPlayerValueCalculation([] { return Score; });
    Score = 0;
    Home.Add<PlayerValueSystem>();
    MarketingSDK::RemoteConfig().SetLoadingCompleted();
  }
  ~PlayerValueTest() override {
    // The calculation is static and would otherwise stay set after the fixture is gone.
    PlayerValueSystem::SetSkanPlayerValueCalculation(nullptr);
    std::swap(Engine::Kinds<AppTrackingPlatformBase>::All(), _installed);
  }

  static std::vector<std::string> ReturnAfter(double hours) {
    MarketingSDK::OnApplicationPreFocus.Raise(false);
    Engine::SkipSteppedClock(hours * 3600);
    // Cleared after the pause, so the result holds only what the return itself sends.
    tracked.clear();
    MarketingSDK::OnApplicationPreFocus.Raise(true);
    return tracked;
  }

  static inline float Score = 0;
  Object& Home = Object::New("home");
  RecordedAnalytics Analytics;

 private:
  std::vector<Engine::Kinds<AppTrackingPlatformBase>::Kind> _installed;
};

TEST_F(PlayerValueTest, AReturnCountsOnceAndOnlyOnItsDay) {
  // The hours add up from the start of the test: 23, 24, 26, 98 and 170. Day 1 is reached at 24
  // and already counted at 26, 98 hours lie in day 4, and 170 hours in day 7.
  EXPECT_THAT(ReturnAfter(23), IsEmpty());
  EXPECT_THAT(ReturnAfter(1), ElementsAre("retainedPlayerD1 1"));
  EXPECT_THAT(Analytics.Named("log"),
              ElementsAre(HasMembers(R"({"log_type": "user_tag", "message": {"tag": "retainedPlayerD1"}})")));
  EXPECT_THAT(ReturnAfter(2), IsEmpty());
  EXPECT_THAT(ReturnAfter(3 * 24), IsEmpty()) << "day 4";
  EXPECT_THAT(ReturnAfter(3 * 24), ElementsAre("retainedPlayerD7 1"));
}

TEST_F(PlayerValueTest, TheAdServiceLearnsHowMuchThePlayerPlaysWhileDataMayBeShared) {
  DataCollectionSave::ComplianceResult = GDPRComplianceResult::DoesNotApply;
  MarketingSDK::Ads().Initialize({}, false, {});
  World->Run(31 * 60, 1);
  ReturnAfter(24);
  EXPECT_THAT(Engine::Calls::Current().Take(), ElementsAre("SetAdTargeting()", "SetAdTargeting(EarlyPlayerD0PT30=True)",
                                                           "SetAdTargeting(EarlyPlayerD0PT30=True LastActiveDay=1)"));
  DataCollectionSave::ComplianceResult = GDPRComplianceResult::Applies;
  MarketingSDK::Ads().OnDataSharableChanged(MarketingSDK::DataCollectionManager().Status());
  EXPECT_THAT(Engine::Calls::Current().Take(), ElementsAre("SetAdTargeting()"));
}

TEST_F(PlayerValueTest, HalfAnHourOfPlayOnTheFirstDayCounts) {
  World->Run(29 * 60, 1);
  EXPECT_THAT(tracked, IsEmpty());
  World->Run(3 * 60, 1);
  EXPECT_THAT(tracked, ElementsAre("earlyPlayerD0PT30 1"));
}

TEST_F(PlayerValueTest, EachFullThresholdOfTheScoreIsSentOnceInTheFirstDay) {
  const auto sent = [](float thresholds) {
    tracked.clear();
    // One threshold is 1000 points. A score of 2900 passes two, the same score again adds none,
    // and 3000 adds only the third. One second after the first 24 hours even 9000 sends nothing.
    Score = thresholds * 1000;
    PlayerValueSystem::CheckAndSendSkanPlayerValueEvent();
    return tracked.size();
  };
  EXPECT_EQ(sent(2.9f), 2u);
  EXPECT_EQ(sent(2.9f), 0u);
  EXPECT_EQ(sent(3), 1u);
  Engine::SkipSteppedClock(24 * 3600 + 1);
  EXPECT_EQ(sent(9), 0u);
}

}  // namespace
