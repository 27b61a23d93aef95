#include "sdk/core/remote_config/RemoteConfigManager.h"

#include "engine/base/Folders.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "sdk/core/util/SDKLog.h"

void RemoteConfigManager::Initialize(std::unique_ptr<RemoteConfigPlatformBase> platform,
                                     const UnifiedConsentStatus& consentStatus) {
  if (!platform)
    platform = std::make_unique<LocalRemoteConfigPlatform>(Engine::AssetRoot() / "Constants" / "RemoteConfig.json");
  _platform = std::move(platform);
  _platform->OnFetched.Add(this, [this](bool isAwaited, double seconds) {
    SDKLog::Info("Remote config fetched.");
    OnRemoteFetched.Raise(isAwaited, seconds);
  });
  _platform->OnUserABDataUpdated.Add(this, [this] {
    SDKLog::Info("Updated UserABData at RemoteConfigManager from remote config platform!");
    OnUserABDataUpdated.Raise();
  });
  _platform->OnIAPInfoUpdated.Add(this, [this](const auto& info, const std::string& placement, auto source) {
    OnIAPInfoUpdated.Raise(info, placement, source);
  });
  _platform->Initialize(consentStatus);
}

void RemoteConfigManager::SetLoadingCompleted() {
  _isLoadingCompleted = true;
  if (_platform) _platform->IsLoadingCompleted = true;
  OnLoadingCompleted.Raise();
  std::exchange(_waiting, {}).Raise();
}

void RemoteConfigManager::WhenLoadingCompleted(const Engine::Action<>& action) {
  if (_isLoadingCompleted)
    action();
  else
    _waiting.Add(action);
}

const std::vector<UserABConfigData>& RemoteConfigManager::UserAbConfigDataList() const {
  static const std::vector<UserABConfigData> none;
  return _platform ? _platform->UserAbConfigDataList : none;
}
