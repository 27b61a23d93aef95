/*
 * Initializes the managers that Make has collected, in three waves: at SDK start, on a validated
 * connection and after the consent step. BeginWave runs each wave once, in the order of creation.
 * Initialize puts a manager on the list that Notify reads, so most hooks reach it only from then
 * on. OnRemoteConfigLoaded goes to all created managers, initialized or not.
 */
#include "sdk/core/ManagerWaves.h"

#include "sdk/core/MainThreadDispatcher.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/NetworkWatch.h"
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
  consent.OnDataSharingChanged.Add(this,
                                   [this, &consent] { Notify(&ManagerBase::OnDataSharableChanged, consent.Status()); });
  ::MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, [this] {
    for (ManagerBase* manager : _managers) Engine::Guarded([&] { manager->OnRemoteConfigLoaded(); });
  });
  // Comes after the handlers above, so they also hear events raised while this wave runs.
  BeginWave(ManagerInitializeTime::SDKInitialize);

  NetworkWatch& network = Owner.Get<NetworkWatch>();
  network.OnValidated.Add(this, [this] { BeginWave(ManagerInitializeTime::Connection); });
  // The connection may have been validated before the handler was added. If both happen, the
  // second BeginWave returns at once.
  if (network.IsValidated()) BeginWave(ManagerInitializeTime::Connection);
}

void ManagerWaves::BeginWave(ManagerInitializeTime wave) {
  if (std::exchange(_hasBegun[static_cast<int>(wave)], true)) return;
  for (ManagerBase* manager : _managers) {
    if (manager->InitializeTime != wave) continue;
    if (manager->InitializeDelay <= 0) {
      Initialize(*manager);
      continue;
    }
    MainThreadDispatcher::Instance().StartRoutine([this, manager]() -> Engine::Task<> {
      co_await Engine::UnscaledSeconds(manager->InitializeDelay);
      Initialize(*manager);
    });
  }
}

void ManagerWaves::Initialize(ManagerBase& manager) {
  // Listed first, so a manager stays on the list even if its Initialize throws.
  _initialized.push_back(&manager);
  const UnifiedConsentStatus status = ::MarketingSDK::DataCollectionManager().Status();
  Engine::Guarded([&] { manager.Initialize(status, _isFirstSession, ManagerWavesSave::FirstSessionTime); });
}

}  // namespace Brivanta::MarketingSDK::Core
