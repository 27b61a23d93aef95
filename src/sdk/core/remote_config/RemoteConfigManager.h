#pragma once
#include "sdk/core/ManagerBase.h"
#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"

// Fills the remote config classes before the game reads them.
class RemoteConfigManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  explicit RemoteConfigManager(Engine::Loop& loop) : ManagerBase(loop) {}

  // Uses the installed platform, or LocalRemoteConfigPlatform if there is none.
  void Initialize(const UnifiedConsentStatus& consentStatus = {}, bool isFirstSession = false,
                  Engine::DateTime firstSessionTime = {}) override;
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override;

  // Called when the game has applied the values and starts to read them, and again after each scene reload.
  void SetLoadingCompleted();
  bool IsLoadingCompleted() const { return _isLoadingCompleted; }
  bool IsRemoteFetched() const { return _platform && _platform->IsRemoteFetched; }
  Engine::Event<> OnLoadingCompleted;
  // Calls the action now if loading is completed, otherwise once when it completes.
  void WhenLoadingCompleted(const Engine::Action<>& action);
  // Subscribes to OnLoadingCompleted. A listener that comes after the event is also called at once.
  void ListenToLoadingCompleted(const Engine::Action<>& action) {
    OnLoadingCompleted.Add(action);
    if (_isLoadingCompleted) action();
  }

  Engine::Event<bool, double> OnRemoteFetched;  // whether it arrived before loading completed, seconds taken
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
