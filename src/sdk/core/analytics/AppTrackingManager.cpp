/*
 * Passes events, revenue and ad milestones to the attribution adapter in _calls. The tracking
 * methods go through _calls.Send with lambdas that copy their arguments, while GenerateInviteLink
 * calls the adapter directly because it has to return the link. In the other direction, the
 * adapter raises OnDeepLinkReceived and OnDeepLink stores what the getters later return.
 * Impression counts are static fields of AppTrackingSave, so they belong to the save and not to
 * one manager.
 */
#include "sdk/core/analytics/AppTrackingManager.h"

#include "sdk/core/Modules.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/SDKLog.h"

using namespace Brivanta::MarketingSDK::Core;

namespace {

const SaveDefinitionClass<AppTrackingSave> saved;

struct DummyAppTrackingPlatform : AppTrackingPlatformBase {
  std::string PlatformID() const override { return "Dummy"; }
  // Reports completion at once, as there is no service to wait for.
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void TrackEvent(const std::string&, const std::optional<Params>&) override { LogDummy(); }
};

}  // namespace

AppTrackingManager::AppTrackingManager(Engine::Loop& loop)
    : ManagerBase(loop, ManagerInitializeTime::Consent),
      _calls(GenericUtilities::CreateInstanceFromTypeName<AppTrackingPlatformBase, DummyAppTrackingPlatform>()) {
  // Subscribed before Initialize can run, so a deep link that the adapter raises while it starts
  // up is not missed.
  _calls.Platform->OnDeepLinkReceived.Add(this, &AppTrackingManager::OnDeepLink);
}

std::string AppTrackingManager::GenerateInviteLink(const std::string& source, const Params& params) {
  std::string referenceToken;
  // The adapter fills referenceToken through the reference, so this call must come before the
  // event that passes the token on.
  const std::string link = _calls.Platform->GenerateInviteLink(params, referenceToken);
  if (!link.empty()) OnInviteLinkGenerated.Raise(link, referenceToken, source);
  return link;
}

void AppTrackingManager::OnDeepLink(const Params& params) {
  // Parameters without the referrer key leave the earlier _referrerId in place, whereas
  // _isDeferred is worked out anew for each link.
  if (const auto referrer = params.find(_calls.Platform->DeepLinkReferrerIdKey()); referrer != params.end()) {
    _referrerId = referrer->second;
    SDKLog::Info("Referrer id found : " + _referrerId);
  }
  const auto deferred = params.find(_calls.Platform->DeferredIdKey());
  // Only the exact text "true" counts. A missing key, "True" or "1" all give false.
  _isDeferred = deferred != params.end() && deferred->second == "true";
}

void AppTrackingManager::SetCustomerUserId(const std::string& userId) {
  _calls.Send([=](AppTrackingPlatformBase& platform) { platform.SetCustomerUserId(userId); });
}

void AppTrackingManager::TrackEvent(const std::string& name, const std::optional<Params>& params) {
  _calls.Send([=](AppTrackingPlatformBase& platform) { platform.TrackEvent(name, params); });
}

void AppTrackingManager::TrackAdRevenueEvent(const AdEvent& ad, const AdInfo& revenue) {
  _calls.Send([=](AppTrackingPlatformBase& platform) { platform.TrackAdRevenueEvent(ad, revenue); });
}

void AppTrackingManager::TrackPurchaseRevenueEvent(const std::string& productId, float price,
                                                   const std::string& currency) {
  _calls.Send(
      [=](AppTrackingPlatformBase& platform) { platform.TrackPurchaseRevenueEvent(productId, price, currency); });
}

void AppTrackingManager::TrackAdImpression(AdType type) {
  using Base = AppTrackingPlatformBase;
  // Shared steps for all ad types: raise the saved count, then report the impression and, at each
  // multiple of every, the milestone. With every at 5, the fifth impression calls seen and then
  // counted(5), the sixth calls only seen, and the tenth calls counted(10).
  const auto track = [&](void (Base::*seen)(), int& count, int every, void (Base::*counted)(int)) {
    // The lambda below copies this number, so the milestone test uses the count at this impression
    // even if the saved count has moved on by the time it runs.
    const int now = ++count;
    SaveManager::SaveClassAtFrameEnd<AppTrackingSave>();
    _calls.Send([=](Base& platform) {
      (platform.*seen)();
      if (now % every == 0) (platform.*counted)(now);
    });
  };
  using Save = AppTrackingSave;
  if (type == AdType::Interstitial)
    track(&Base::TrackInterstitialImpressionEvent, Save::InterstitialCount, 5, &Base::TrackInterstitialFifthEvent);
  if (type == AdType::Rewarded)
    track(&Base::TrackRewardedImpressionEvent, Save::RewardedCount, 5, &Base::TrackRewardedFifthEvent);
  if (type == AdType::AppOpen)
    track(&Base::TrackAppOpenImpressionEvent, Save::AppOpenCount, 5, &Base::TrackAppOpenFifthEvent);
  // Banners use a step of 15 instead of 5, so their milestones fall at 15, 30, 45 and so on.
  if (type == AdType::Banner)
    track(&Base::TrackBannerImpressionEvent, Save::BannerCount, 15, &Base::TrackBannerFifteenthEvent);
}

void AppTrackingManager::TrackAdClick(AdType type) {
  // Only interstitial and app-open clicks have an adapter method. Clicks on other types reach the
  // lambda and do nothing.
  _calls.Send([type](AppTrackingPlatformBase& platform) {
    if (type == AdType::Interstitial) platform.TrackInterstitialClickEvent();
    if (type == AdType::AppOpen) platform.TrackAppOpenClickEvent();
  });
}

void AppTrackingManager::TrackAdMissedOpportunity(AdType type) {
  _calls.Send([type](AppTrackingPlatformBase& platform) {
    if (type == AdType::Interstitial) platform.TrackInterstitialMissedOpportunityEvent();
    if (type == AdType::Rewarded) platform.TrackRewardedMissedOpportunityEvent();
    if (type == AdType::AppOpen) platform.TrackAppOpenMissedOpportunityEvent();
  });
}
