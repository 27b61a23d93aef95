#pragma once
#include <map>
#include <string>
#include <vector>

#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/analytics/tallymetric/TallymetricTypes.h"

class AdminPanel;
class AnalyticsManager;
class AppTrackingManager;
class AuthenticationsManager;
class CrashMonitoringManager;
class DataCollectionManager;
class HelpDeskManager;
class NativeController;
class RemoteConfigManager;
class TallymetricManager;
enum class ModuleType;
struct MarketingSettings;
struct ModuleInfo;
namespace Brivanta::MarketingSDK::Core {
namespace Ads {
class AdManager;
}
namespace IAP {
class IAPManager;
}
namespace Notification {
class NotificationManager;
}
}  // namespace Brivanta::MarketingSDK::Core

// Gives access to the SDK's managers. Callers fetch a manager at every use and do not store it.
class MarketingSDK {
 public:
  // Loads the saves, which the managers read, then creates the managers and initializes the first wave.
  static void Start();
  static bool IsStarted();  // False while the player is told why the saves cannot be opened.
  static inline Engine::Event<> OnManagersCreated;
  // Raised before any other listener is notified of a focus or pause change.
  static inline Engine::Event<bool> OnApplicationPreFocus;
  static inline Engine::Event<bool> OnApplicationPrePause;

  // The result of the last network check, which runs every two seconds.
  static bool IsConnectedToInternet();
  static inline Engine::Event<Engine::Reachability, Engine::Reachability> OnNetworkReachabilityChanged;  // old, new

  // Shows a short message on top of everything, through the game's InfoDialog callback.
  static void ShowInfoDialogPanel(const std::string& message);
  static inline Engine::Action<std::string> InfoDialog;

  static RemoteConfigManager& RemoteConfig();
  static const MarketingSettings& Settings();
  static ::DataCollectionManager& DataCollectionManager();
  static ::BackendServiceManager& BackendServiceManager() { return *_backend; }
  static ::AnalyticsManager& Analytics();
  static AuthenticationsManager& Authentication();
  static Brivanta::MarketingSDK::Core::Ads::AdManager& Ads();
  static HelpDeskManager& HelpDesk();
  static Brivanta::MarketingSDK::Core::IAP::IAPManager& IAP();
  static AppTrackingManager& AppTracking();
  static CrashMonitoringManager& CrashMonitoring();
  static NativeController& Native();
  static ::AdminPanel& AdminPanel();
  static ::TallymetricManager& Tallymetric();
  static Brivanta::MarketingSDK::Core::Notification::NotificationManager& NotificationManager();

  // The installed modules by type, sorted by name. A type without modules has no entry.
  static std::map<ModuleType, std::vector<ModuleInfo>> InstalledModules();

  static bool HasBackend() { return _backend != &_noBackend; }
  static void UseBackend(::BackendServiceManager* backend) { _backend = backend ? backend : &_noBackend; }

 private:
  static inline ::BackendServiceManager _noBackend;
  static inline ::BackendServiceManager* _backend = &_noBackend;
};
