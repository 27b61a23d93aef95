#include "sdk/core/ManagerWaves.h"

#include "sdk/core/MarketingSDK.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

namespace Brivanta::MarketingSDK::Core {

static const SaveDefinitionClass<ManagerWavesSave> saved;

void ManagerWaves::Begin() {
  _isFirstSession = ManagerWavesSave::FirstSessionTime == Engine::DateTime();
  if (_isFirstSession) {
    ManagerWavesSave::FirstSessionTime = TimeManager::GetUtcTime();
    SaveManager::SaveClassAtFrameEnd<ManagerWavesSave>();
  }
  ::DataCollectionManager& consent = ::MarketingSDK::DataCollectionManager();
  consent.OnFinished.Add(this, [this] { BeginWave(ManagerInitializeTime::Consent); });
  consent.OnConsentStatusChanged.Add(this, [this, &consent] {
    for (ManagerBase* manager : _managers) Engine::Guarded([&] { manager->OnDataSharableChanged(consent.Status()); });
  });
  ::MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, [this] {
    for (ManagerBase* manager : _managers) Engine::Guarded([&] { manager->OnRemoteConfigLoaded(); });
  });
  ::MarketingSDK::OnNetworkReachabilityChanged.Add(this, &ManagerWaves::OnReachabilityChanged);
  BeginWave(ManagerInitializeTime::SDKInitialize);
  OnReachabilityChanged();
}

void ManagerWaves::OnReachabilityChanged() {
  if (::MarketingSDK::IsConnectedToInternet()) BeginWave(ManagerInitializeTime::Connection);
}

void ManagerWaves::BeginWave(ManagerInitializeTime wave) {
  if (std::exchange(_hasBegun[static_cast<int>(wave)], true)) return;
  const UnifiedConsentStatus status = ::MarketingSDK::DataCollectionManager().Status();
  for (ManagerBase* manager : _managers)
    if (manager->InitializeTime == wave)
      Engine::Guarded([&] { manager->Initialize(status, _isFirstSession, ManagerWavesSave::FirstSessionTime); });
}

}  // namespace Brivanta::MarketingSDK::Core
