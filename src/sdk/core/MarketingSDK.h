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

// Hands out the services of the maker. They are asked for at every use and never kept.
class MarketingSDK {
 public:
  // Loads the saves first, since the managers read them, then makes the managers and lets the first of them begin.
  static void Start();
  static inline Engine::Event<> OnManagersCreated;
  // Raised before anybody else hears that the focus or a pause came or went.
  static inline Engine::Event<bool> OnApplicationPreFocus;
  static inline Engine::Event<bool> OnApplicationPrePause;

  // As the last look at the network found it; the game looks every two seconds.
  static bool IsConnectedToInternet();
  static inline Engine::Event<Engine::Reachability, Engine::Reachability> OnNetworkReachabilityChanged;  // old, new

  // Shows a short message over everything, by whatever the game has set up for that.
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

  // By kind, each in the order of their names. A kind without modules has no entry.
  static std::map<ModuleType, std::vector<ModuleInfo>> InstalledModules();

  static void UseBackend(::BackendServiceManager* backend) { _backend = backend ? backend : &_noBackend; }

 private:
  static inline ::BackendServiceManager _noBackend;
  static inline ::BackendServiceManager* _backend = &_noBackend;
};
