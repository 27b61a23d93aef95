/*
 * Creates the remote config platform and passes its events on as the manager's own, so listeners
 * can subscribe before a platform exists. It also tracks whether loading is completed and holds
 * back actions that have to wait for it.
 */
#include "sdk/core/remote_config/RemoteConfigManager.h"

#include "sdk/core/Modules.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "sdk/core/util/SDKLog.h"

using Brivanta::MarketingSDK::Core::GenericUtilities::CreateInstanceFromTypeName;

void RemoteConfigManager::Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) {
  _platform = CreateInstanceFromTypeName<RemoteConfigPlatformBase, LocalRemoteConfigPlatform>();
  _platform->OnFetched.Add(this, [this](bool isAwaited, double seconds) {
    if (IsRemoteFetched())
      SDKLog::Info("Remote config fetched.");
    else
      SDKLog::Error("IsRemoteFecthed must be true after OnRemoteFetched event.");
    OnRemoteFetched.Raise(isAwaited, seconds);
  });
  _platform->OnUserABDataUpdated.Add(this, [this] {
    SDKLog::Info("Updated UserABData at RemoteConfigManager from remote config platform!");
    OnUserABDataUpdated.Raise();
  });
  _platform->OnIAPInfoUpdated.Add(this, [this](const auto& info, const std::string& placement, auto source) {
    OnIAPInfoUpdated.Raise(info, placement, source);
  });
  // Has to come after the subscriptions, since a platform may raise events during this call.
  _platform->Initialize(consentStatus);
}

void RemoteConfigManager::OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  // Requires that `Initialize` has created the platform.
  _platform->DataSharableChanged(consentStatus);
}

void RemoteConfigManager::SetLoadingCompleted() {
  _isLoadingCompleted = true;
  if (_platform) _platform->IsLoadingCompleted = true;
  OnLoadingCompleted.Raise();
  // The list is emptied before its actions run, so each runs once, even though this method is
  // called again after a scene reload. `OnLoadingCompleted` listeners, in contrast, are called
  // each time.
  std::exchange(_waiting, {}).Raise();
}

void RemoteConfigManager::WhenLoadingCompleted(const Engine::Action<>& action) {
  if (_isLoadingCompleted)
    action();
  else
    _waiting.Add(action);
}

const std::vector<UserABConfigData>& RemoteConfigManager::UserAbConfigDataList() const {
  // Static, so that the returned reference stays valid when there is no platform yet.
  static const std::vector<UserABConfigData> none;
  return _platform ? _platform->UserAbConfigDataList : none;
}
