#include "sdk/core/analytics/AppTrackingManager.h"

#include "sdk/core/Modules.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/SDKLog.h"

using namespace Brivanta::MarketingSDK::Core;

namespace {

const SaveDefinitionClass<AppTrackingSave> saved;

// STAND-IN: no adapter for an attribution service exists yet, so this fallback is always used.
struct DummyAppTrackingPlatform : AppTrackingPlatformBase {
  std::string PlatformID() const override { return "Dummy"; }
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void TrackEvent(const std::string&, const std::optional<Params>&) override { LogDummy(); }
};

}  // namespace

AppTrackingManager::AppTrackingManager(Engine::Loop& loop)
    : ManagerBase(loop, ManagerInitializeTime::Consent),
      _platform(GenericUtilities::CreateInstanceFromTypeName<AppTrackingPlatformBase, DummyAppTrackingPlatform>()) {
  _platform->OnDeepLinkReceived.Add(this, &AppTrackingManager::OnDeepLink);
}

std::string AppTrackingManager::GenerateInviteLink(const std::string& source, const Params& params) {
  std::string referenceToken;
  const std::string link = _platform->GenerateInviteLink(params, referenceToken);
  if (!link.empty()) OnInviteLinkGenerated.Raise(link, referenceToken, source);
  return link;
}

void AppTrackingManager::OnDeepLink(const Params& params) {
  if (const auto referrer = params.find(_platform->DeepLinkReferrerIdKey()); referrer != params.end()) {
    _referrerId = referrer->second;
    SDKLog::Info("Referrer id found : " + _referrerId);
  }
  const auto deferred = params.find(_platform->DeferredIdKey());
  _isDeferred = deferred != params.end() && deferred->second == "true";
}

void AppTrackingManager::TrackToken(const std::string& token) {
  if (!token.empty()) TrackEvent(token);
}

void AppTrackingManager::TrackAdImpression(AdType type) {
  const auto track = [&](const std::string& token, int& count, int every) {
    TrackToken(token);
    if (++count % every == 0) _platform->TrackAdCountEvent(type, count);
    SaveManager::SaveClassAtFrameEnd<AppTrackingSave>();
  };
  if (type == AdType::Interstitial)
    track(_platform->InterstitialImpressionEventToken, AppTrackingSave::InterstitialCount, 5);
  if (type == AdType::Rewarded) track(_platform->RewardedImpressionEventToken, AppTrackingSave::RewardedCount, 5);
  if (type == AdType::AppOpen) track(_platform->AppOpenImpressionEventToken, AppTrackingSave::AppOpenCount, 5);
  if (type == AdType::Banner) track(_platform->BannerImpressionEventToken, AppTrackingSave::BannerCount, 15);
}

void AppTrackingManager::TrackAdClick(AdType type) {
  if (type == AdType::Interstitial) TrackToken(_platform->InterstitialClickEventToken);
  if (type == AdType::AppOpen) TrackToken(_platform->AppOpenClickEventToken);
}

void AppTrackingManager::TrackAdMissedOpportunity(AdType type) {
  if (type == AdType::Interstitial) TrackToken(_platform->InterstitialMissedOpportunityEventToken);
  if (type == AdType::Rewarded) TrackToken(_platform->RewardedMissedOpportunityEventToken);
  if (type == AdType::AppOpen) TrackToken(_platform->AppOpenMissedOpportunityEventToken);
}
