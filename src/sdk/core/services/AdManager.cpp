/*
 * Passes rewarded ad requests to one ad platform and turns what comes back into analytics events,
 * app tracking calls and the manager's own events. The constructor subscribes to the platform
 * before Initialize starts it, so no event from that start is missed. A request stores its origin
 * and screen and clears the started flag, the platform's started event sets the flag, and the end
 * of the ad reads it to tell a shown ad from a missed opportunity. Targeting tags are stored here
 * and sent again when consent changes.
 */
#include "sdk/core/services/AdManager.h"

#include "engine/device/Ads.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/Modules.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/util/SDKLog.h"

namespace Brivanta::MarketingSDK::Core::Ads {

namespace {

// Shows no ad and reports it as not watched, unless a test has set up Engine::Ads otherwise.
struct DummyAdPlatform : AdPlatformBase {
  std::string PlatformId() const override { return Engine::Ads::Current().PlatformId(); }
  void Initialize(const UnifiedConsentStatus&) override {
    Engine::Ads::Current().Initialized.Add(this, [this] { InitializeFinished(); });
    Engine::Ads::Current().Started.Add(this, [this] { OnRewardedStarted.Raise(); });
    Engine::Ads::Current().Initialize();
  }
  void ShowRewarded(const Engine::Action<bool>& done, const std::string& origin, const std::string& screen) override {
    LogDummy();
    Engine::Ads::Current().ShowRewarded(origin, screen, done);
  }
  void SetTargetingTags(const Tags& tags) override {
    std::string text;
    // Pairs come out in key order, as the map is sorted: the tags age=20 and vip=1 give "age=20
    // vip=1".
    for (const auto& [tag, value] : tags) text += Engine::Format("{}{}={}", text.empty() ? "" : " ", tag, value);
    Engine::Calls::Note("SetAdTargeting", text);
  }
};

}  // namespace

AdManager::AdManager(Engine::Loop& loop)
    : ManagerBase(loop, ManagerInitializeTime::Consent),
      _platform(GenericUtilities::CreateInstanceFromTypeName<AdPlatformBase, DummyAdPlatform>()) {
  _platform->OnInitializeFinished.Add(this, [this] { OnInitializeFinished.Raise(); });
  _platform->OnRewardedStarted.Add(this, &AdManager::OnRewardedStarted);
}

void AdManager::OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  _platform->DataSharableChanged(consentStatus);
  SetTargetingTags(_tags);
}

void AdManager::SetTargetingTags(const AdPlatformBase::Tags& tags) {
  // Stored before the early return, so that OnDataSharableChanged can still send them later. That
  // method passes _tags itself, which makes this a harmless self-assignment.
  _tags = tags;
  if (!_platform->IsInitialized()) return;
  const bool isAllowed = ::MarketingSDK::DataCollectionManager().Status().dataSharable;
  // Without permission an empty map is sent instead of skipping the call, so that the platform
  // hears of the change.
  _platform->SetTargetingTags(isAllowed ? _tags : AdPlatformBase::Tags());
}

void AdManager::ShowRewarded(const Engine::Action<bool>& callback, const std::string& origin,
                             const std::string& screen) {
  SDKLog::Info("Showing rewarded ad.");
  _rewardedOrigin = origin;
  _rewardedScreen = screen;
  // Must be cleared before the platform is called, or the flag of the previous ad would make a
  // missed opportunity look like a shown ad.
  _hasRewardedStarted = false;
  const auto ended = [this, callback](bool isWatched) {
    // Reported before the callback runs, because the callback may request another ad and so
    // overwrite the stored origin and screen.
    OnRewardedEnded(isWatched);
    callback(isWatched);
    OnRewardedShowed.Raise();
  };
  _platform->ShowRewarded({this, ended}, origin, screen);
}

AdSuccessEvent AdManager::RewardedStep(const char* name) const {
  AdSuccessEvent step;
  step.AdEventName = name;
  step.AdType = AdType::Rewarded;
  step.AdName = _rewardedOrigin;
  step.ScreenName = _rewardedScreen;
  step.PlatformId = PlatformId();
  return step;
}

void AdManager::OnRewardedStarted() {
  _hasRewardedStarted = true;
  ::MarketingSDK::Analytics().Send(&AnalyticsPlatformBase::LogRewardedAdShownEvent, RewardedStep("rewarded_ad_shown"));
  ::MarketingSDK::AppTracking().TrackAdImpression(AdType::Rewarded);
}

void AdManager::OnRewardedEnded(bool isWatched) {
  AnalyticsManager& analytics = ::MarketingSDK::Analytics();
  // An ad that did not start sends neither the reward nor the closed event, whatever isWatched
  // says.
  if (!_hasRewardedStarted) {
    analytics.Send(&AnalyticsPlatformBase::LogRewardedMissedOpportunityEvent, PlatformId(), std::string(),
                   _rewardedOrigin);
    return ::MarketingSDK::AppTracking().TrackAdMissedOpportunity(AdType::Rewarded);
  }
  if (isWatched)
    analytics.Send(&AnalyticsPlatformBase::LogRewardedAdRewardEarnedEvent, RewardedStep("rewarded_ad_reward_earned"));
  // Sent for an ad that started, watched or not: one that is closed early gives shown and closed,
  // one watched to the end gives shown, reward earned and closed.
  analytics.Send(&AnalyticsPlatformBase::LogRewardedAdClosedSuccessEvent, RewardedStep("rewarded_ad_closed"));
}

}  // namespace Brivanta::MarketingSDK::Core::Ads
