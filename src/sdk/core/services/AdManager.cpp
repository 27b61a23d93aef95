#include "sdk/core/services/AdManager.h"

#include "engine/device/Ads.h"
#include "sdk/core/util/SDKLog.h"

namespace Brivanta::MarketingSDK::Core::Ads {

void AdManager::Initialize(const UnifiedConsentStatus&, bool, Engine::DateTime) {
  Engine::Ads& ads = Engine::Ads::Current();
  ads.Initialized.Add(this, [this] { OnInitializeFinished.Raise(); });
  ads.Initialize();
}

void AdManager::ShowRewarded(const Engine::Action<bool>& callback, const std::string& origin,
                             const std::string& screen) {
  SDKLog::Info("Showing rewarded ad.");
  Engine::Ads::Current().ShowRewarded(origin, screen, {this, [this, callback](bool isWatched) {
                                                         callback(isWatched);
                                                         if (isWatched) OnRewardedShowed.Raise();
                                                       }});
}

std::string AdManager::PlatformId() const { return Engine::Ads::Current().PlatformId(); }

}  // namespace Brivanta::MarketingSDK::Core::Ads
