#include "sdk/core/services/AdManager.h"

#include "engine/device/Ads.h"
#include "sdk/core/Modules.h"
#include "sdk/core/util/SDKLog.h"

namespace Brivanta::MarketingSDK::Core::Ads {

namespace {

// Shows no ad and reports it as not watched, unless a test has set up Engine::Ads otherwise.
struct DummyAdPlatform : AdPlatformBase {
  std::string PlatformId() const override { return Engine::Ads::Current().PlatformId(); }
  void Initialize(const UnifiedConsentStatus&) override {
    Engine::Ads::Current().Initialized.Add(this, [this] { InitializeFinished(); });
    Engine::Ads::Current().Initialize();
  }
  void ShowRewarded(const Engine::Action<bool>& done, const std::string& origin, const std::string& screen) override {
    LogDummy();
    Engine::Ads::Current().ShowRewarded(origin, screen, done);
  }
};

}  // namespace

AdManager::AdManager(Engine::Loop& loop)
    : ManagerBase(loop, ManagerInitializeTime::Consent),
      _platform(GenericUtilities::CreateInstanceFromTypeName<AdPlatformBase, DummyAdPlatform>()) {
  _platform->OnInitializeFinished.Add(this, [this] { OnInitializeFinished.Raise(); });
}

void AdManager::ShowRewarded(const Engine::Action<bool>& callback, const std::string& origin,
                             const std::string& screen) {
  SDKLog::Info("Showing rewarded ad.");
  const auto ended = [this, callback](bool isWatched) {
    callback(isWatched);
    OnRewardedShowed.Raise();
  };
  _platform->ShowRewarded({this, ended}, origin, screen);
}

}  // namespace Brivanta::MarketingSDK::Core::Ads
