#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/device/DeviceState.h"
#include "engine/frame/Loop.h"
#include "sdk/core/analytics/AnalyticsManager.h"

class AuthenticationsManager;
class DataCollectionManager;
class HelpDeskManager;
class RemoteConfigManager;
struct MarketingSettings;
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

// The connection to the maker's servers.
class BackendServiceManager {
 public:
  using UsernameAnswer = Engine::Action<bool, std::vector<std::string>, std::string>;  // success, errorTypes, userData

  using UserData = std::map<std::string, std::string>;

  virtual ~BackendServiceManager() = default;
  virtual const UserData* UserDataDictionary() const { return nullptr; }  // none before the first fetch
  virtual std::string Region() const { return {}; }                       // "us-east-1"
  Engine::Event<std::vector<std::string>> OnUserDataUpdated;              // the keys that have changed
  virtual void GetUserDataRequestWithAllKeys(const Engine::Action<bool>& onComplete = {}) { onComplete(false); }
  // Whether the servers answer in time. Where none is set up, it counts whether the device has a network.
  virtual void Ping(int timeoutInMilliseconds, const Engine::Action<bool>& onComplete);
  // Tells the backend of a change of what the player owns: `source` is the action behind it.
  virtual void SyncData(const std::string& /*reward*/, const std::string& /*consumeType*/,
                        const std::string& /*source*/, int /*value*/, int /*count*/, bool /*syncImmediately*/) {}
  virtual std::string GetCachedEventsLog() const { return {}; }  // what was told so, for those who help players
  virtual void SetUsername(const std::string& /*username*/, const UsernameAnswer& onComplete = {}) {
    onComplete(false, {}, {});
  }
};

// Finds out where players come from. Nobody does yet.
class AppTrackingManager {
 public:
  using Params = std::map<std::string, std::string>;

  std::string GenerateInviteLink(const std::string& /*source*/, const Params& /*params*/ = {}) { return {}; }
  void TrackEvent(const std::string& /*name*/, const Params& /*params*/ = {}) {}
  std::string ReferrerId() const { return {}; }
};

enum class DiffType { Sink, Source };

// The maker's own analytics.
class TallymetricManager {
 public:
  virtual ~TallymetricManager() = default;
  virtual void SetUsername(const std::string& /*username*/) {}
  // Something that the player owns has changed.
  virtual void SendDiffEvent(const std::string& /*itemId*/, const std::string& /*itemType*/,
                             std::int64_t /*itemAmount*/, const std::string& /*reason*/,
                             const std::string& /*reasonAction*/, std::int64_t /*lastValue*/, DiffType /*diffType*/,
                             const std::string& /*reasonId*/, std::optional<std::int64_t> /*reasonStep*/,
                             const std::string& /*reasonEventUuid*/, const std::string& /*transactionId*/) {}
};

// Hands out the services of the maker. They are asked for at every use and never kept.
class MarketingSDK {
 public:
  // Loads the saves first, since the managers read them, then makes the managers.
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
  static ::AppTrackingManager& AppTracking() { return _appTracking; }
  static ::TallymetricManager& Tallymetric() { return *_tallymetric; }
  static Brivanta::MarketingSDK::Core::Notification::NotificationManager& NotificationManager();

  static void UseBackend(::BackendServiceManager* backend) { _backend = backend ? backend : &_noBackend; }
  static void UseTallymetric(::TallymetricManager* manager) { _tallymetric = manager ? manager : &_noTallymetric; }

 private:
  static inline ::BackendServiceManager _noBackend;
  static inline ::BackendServiceManager* _backend = &_noBackend;
  static inline ::AppTrackingManager _appTracking;
  static inline ::TallymetricManager _noTallymetric;
  static inline ::TallymetricManager* _tallymetric = &_noTallymetric;
};
