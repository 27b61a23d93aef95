#pragma once
#include "sdk/core/ManagerBase.h"
#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"

// Fills the remote-setting classes before the game reads them.
class RemoteConfigManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  explicit RemoteConfigManager(Engine::Loop& loop) : ManagerBase(loop) {}

  // With the platform that is installed, or the one that reads the file beside the assets.
  void Initialize(const UnifiedConsentStatus& consentStatus = {}, bool isFirstSession = false,
                  Engine::DateTime firstSessionTime = {}) override;
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override;

  // The game has applied the values and reads them from now on. Raised again when its scene is loaded anew.
  void SetLoadingCompleted();
  bool IsLoadingCompleted() const { return _isLoadingCompleted; }
  bool IsRemoteFetched() const { return _platform && _platform->IsRemoteFetched; }
  Engine::Event<> OnLoadingCompleted;
  // Now when loading is completed, else once it is.
  void WhenLoadingCompleted(const Engine::Action<>& action);
  // Subscribes to OnLoadingCompleted. A listener that comes after the event is also called at once.
  void ListenToLoadingCompleted(const Engine::Action<>& action) {
    OnLoadingCompleted.Add(action);
    if (_isLoadingCompleted) action();
  }

  Engine::Event<bool, double> OnRemoteFetched;  // whether the game still waited for it, seconds it took
  Engine::Event<> OnUserABDataUpdated;
  const std::vector<UserABConfigData>& UserAbConfigDataList() const;
  Engine::Event<std::shared_ptr<const RemoteConfigPlatformBase::IAPInfo>, std::string,
                RemoteConfigPlatformBase::IAPInfoSource>
      OnIAPInfoUpdated;

 private:
  std::shared_ptr<RemoteConfigPlatformBase> _platform;
  bool _isLoadingCompleted = false;
  Engine::Event<> _waiting;
};
