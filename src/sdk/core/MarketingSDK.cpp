/*
 * Starts the SDK and gives access to its parts. The starter component calls Start, which opens the
 * saves, creates the backend and the managers, and lets ManagerWaves initialize them. Most getters
 * fetch a service from the current engine loop, while the native controller and the admin panel
 * are statics outside it. Focus and pause changes enter through ApplicationEvents, which raises
 * the SDK's own events before it notifies the managers.
 */
#include "sdk/core/MarketingSDK.h"

#include <limits>

#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"
#include "engine/objects/Objects.h"
#include "sdk/backend/NetworkBackend.h"
#include "sdk/core/MainThreadDispatcher.h"
#include "sdk/core/ManagerWaves.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/Modules.h"
#include "sdk/core/NetworkWatch.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/analytics/CrashMonitoringManager.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AdManager.h"
#include "sdk/core/services/AdminPanel.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/services/HelpDeskManager.h"
#include "sdk/core/services/NativeController.h"
#include "sdk/core/util/SDKLog.h"

using namespace Brivanta::MarketingSDK::Core;

namespace {

class ApplicationEvents : public Engine::Component {
 public:
  // No component can have a lower order than this.
  static constexpr int Order = std::numeric_limits<int>::min();

  void OnFocusChanged(bool hasFocus) override {
    MarketingSDK::OnApplicationPreFocus.Raise(hasFocus);
    Engine::Loop::Of<ManagerWaves>().Notify(&ManagerBase::OnApplicationFocus, hasFocus);
  }
  void OnPaused(bool isPaused) override {
    MarketingSDK::OnApplicationPrePause.Raise(isPaused);
    Engine::Loop::Of<ManagerWaves>().Notify(&ManagerBase::OnApplicationPause, isPaused);
  }
};

struct LoadedSettings : Engine::Service {
  using Service::Service;
  // Without the asset the default settings are used. The pointer is therefore never null, and
  // Settings() can dereference it untested.
  std::shared_ptr<const MarketingSettings> Values = [] {
    const auto read = Engine::Resources::Load<MarketingSettings>("MarketingSettings");
    return read ? read : std::make_shared<MarketingSettings>();
  }();
};

// Starts the SDK from the services scene. The SDK outlives that scene.
class MarketingSDKStarter : public Engine::Component {
 public:
  void OnCreated() override { MarketingSDK::Start(); }

  BOOST_DESCRIBE_CLASS(MarketingSDKStarter, (Engine::Component), (), (), ())
};
ENGINE_COMPONENT(MarketingSDKStarter);

// Adds the name of each kind registered for `Base`. If there is none, the map gets no entry for
// the type, so callers should look it up with find() and not expect an empty list.
template <class Base>
void List(ModuleType type, std::map<ModuleType, std::vector<ModuleInfo>>& modules) {
  for (const auto& kind : Engine::Kinds<Base>::All()) modules[type].push_back({kind.Name});
}

}  // namespace

// Can run more than once: SaveManager gets a callback that calls it again. What stands before the
// SaveManager check must therefore bear repeating.
void MarketingSDK::Start() {
  SDKLog::LogLevel = Settings().LogLevel;
  NetworkBackend::PrepareSaves();
  // On false this attempt ends before any component or manager is made, so a later run does not
  // add a second ApplicationEvents.
  if (!SaveManager::Start([] { Start(); })) return;
  MainThreadDispatcher::Instance().GetObject().Add<ApplicationEvents>();
  // The result is not used; the call is there to have the backend made before the managers.
  Engine::Loop::Of<NetworkBackend>();
  ManagerWaves& waves = Engine::Loop::Of<ManagerWaves>();
  // The order of this list is the order in which the managers are created and, within a wave,
  // initialized. Moving a name changes both.
  waves.Make<::DataCollectionManager, RemoteConfigManager, CrashMonitoringManager, AnalyticsManager, TallymetricManager,
             AppTrackingManager, AuthenticationsManager, Notification::NotificationManager, IAP::IAPManager,
             HelpDeskManager, Ads::AdManager>();
  // All managers exist here, but this start has not initialized them yet. Handlers added now are
  // in place before the first wave.
  OnManagersCreated.Raise();
  waves.Begin();
}

// True as soon as the first wave begins. Managers with a delay or in a later wave may still be
// uninitialized.
bool MarketingSDK::IsStarted() { return Engine::Loop::Of<ManagerWaves>().HasBegun(); }

// Lists what is registered in this build, whether or not it is selected or initialized.
std::map<ModuleType, std::vector<ModuleInfo>> MarketingSDK::InstalledModules() {
  std::map<ModuleType, std::vector<ModuleInfo>> modules;
  List<RemoteConfigPlatformBase>(ModuleType::RemoteConfig, modules);
  List<CrashMonitoringPlatformBase>(ModuleType::CrashMonitoring, modules);
  List<AdPlatformBase>(ModuleType::Ad, modules);
  List<AuthenticationsPlatformBase>(ModuleType::Authentication, modules);
  List<AnalyticsPlatformBase>(ModuleType::Analytic, modules);
  List<AppTrackingPlatformBase>(ModuleType::AppTracking, modules);
  List<HelpDeskPlatformBase>(ModuleType::HelpDesk, modules);
  List<RemoteNotificationPlatformBase>(ModuleType::RemoteNotification, modules);
  List<GDPRPlatformBase>(ModuleType::GDPR, modules);
  List<ATTPlatformBase>(ModuleType::ATT, modules);
  List<CMPPlatformBase>(ModuleType::CMP, modules);
  return modules;
}

bool MarketingSDK::IsConnectedToInternet() { return Engine::Loop::Of<NetworkWatch>().IsValidated(); }

// The dialog belongs to someone else and may be gone by now. The message is then dropped with an
// error in the log and is not kept for later.
void MarketingSDK::ShowInfoDialogPanel(const std::string& message) {
  if (InfoDialog && InfoDialog.IsAlive())
    InfoDialog(message);
  else
    SDKLog::Error("Info Dialog Panel not initialized. Canceling show info message request.");
}

AppTrackingManager& MarketingSDK::AppTracking() { return Engine::Loop::Of<AppTrackingManager>(); }

CrashMonitoringManager& MarketingSDK::CrashMonitoring() { return Engine::Loop::Of<CrashMonitoringManager>(); }

// Made on the first call and kept until the program ends, independent of the engine loop.
NativeController& MarketingSDK::Native() {
  static NativeController native;
  return native;
}

AdminPanel& MarketingSDK::AdminPanel() {
  // Inside the class the plain name means this method, so the type needs the `::`.
  static ::AdminPanel panel;
  return panel;
}

RemoteConfigManager& MarketingSDK::RemoteConfig() { return Engine::Loop::Of<RemoteConfigManager>(); }

DataCollectionManager& MarketingSDK::DataCollectionManager() { return Engine::Loop::Of<::DataCollectionManager>(); }

AnalyticsManager& MarketingSDK::Analytics() { return Engine::Loop::Of<AnalyticsManager>(); }

TallymetricManager& MarketingSDK::Tallymetric() { return Engine::Loop::Of<TallymetricManager>(); }

AuthenticationsManager& MarketingSDK::Authentication() { return Engine::Loop::Of<AuthenticationsManager>(); }

Ads::AdManager& MarketingSDK::Ads() { return Engine::Loop::Of<Ads::AdManager>(); }

HelpDeskManager& MarketingSDK::HelpDesk() { return Engine::Loop::Of<HelpDeskManager>(); }

IAP::IAPManager& MarketingSDK::IAP() { return Engine::Loop::Of<IAP::IAPManager>(); }

Notification::NotificationManager& MarketingSDK::NotificationManager() {
  return Engine::Loop::Of<Notification::NotificationManager>();
}

// The reference is valid only as long as the loop that holds the settings.
const MarketingSettings& MarketingSDK::Settings() { return *Engine::Loop::Of<LoadedSettings>().Values; }
