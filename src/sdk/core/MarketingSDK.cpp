#include "sdk/core/MarketingSDK.h"

#include <limits>

#include "engine/data/RegisterComponent.h"
#include "engine/data/Resources.h"
#include "engine/objects/Objects.h"
#include "sdk/core/ManagerWaves.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AdManager.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/services/HelpDeskManager.h"
#include "sdk/core/util/SDKLog.h"

using namespace Brivanta::MarketingSDK::Core;

namespace {

class ApplicationEvents : public Engine::Component {
 public:
  static constexpr int Order = std::numeric_limits<int>::min();

  void OnFocusChanged(bool hasFocus) override { MarketingSDK::OnApplicationPreFocus.Raise(hasFocus); }
  void OnPaused(bool isPaused) override { MarketingSDK::OnApplicationPrePause.Raise(isPaused); }
};

// Looks at the network from time to time.
class NetworkWatch : public Engine::Service {
 public:
  explicit NetworkWatch(Engine::Loop& loop) : Service(loop), _last(Engine::DeviceState::Current().network) {
    loop.In(Engine::Phase::Application).Add(this, &NetworkWatch::Look);
  }
  Engine::Reachability Last() const { return _last; }

 private:
  static constexpr double Interval = 2;

  void Look() {
    if (Engine::Time::Real() < _next) return;
    _next = Engine::Time::Real() + Interval;
    const Engine::Reachability now = Engine::DeviceState::Current().network;
    const Engine::Reachability old = std::exchange(_last, now);
    if (old != now) MarketingSDK::OnNetworkReachabilityChanged.Raise(old, now);
  }

  Engine::Reachability _last;
  double _next = 0;
};

struct LoadedSettings : Engine::Service {
  using Service::Service;
  std::shared_ptr<const MarketingSettings> Values = [] {
    const auto read = Engine::Resources::Load<MarketingSettings>("MarketingSettings");
    return read ? read : std::make_shared<MarketingSettings>();
  }();
};

// Stands in the scene of the services, which outlive it.
class MarketingSDKStarter : public Engine::Component {
 public:
  void OnCreated() override { MarketingSDK::Start(); }

  BOOST_DESCRIBE_CLASS(MarketingSDKStarter, (Engine::Component), (), (), ())
};
ENGINE_COMPONENT(MarketingSDKStarter);

}  // namespace

void MarketingSDK::Start() {
  Engine::Object::New("MarketingSDK", &Engine::Objects::Current().Root()).Add<ApplicationEvents>();
  SaveManager::Start();
  Engine::Loop::Of<NetworkWatch>();
  SDKLog::LogLevel = Settings().LogLevel;
  ManagerWaves& waves = Engine::Loop::Of<ManagerWaves>();
  waves.Make<AnalyticsManager, AuthenticationsManager, Notification::NotificationManager, IAP::IAPManager,
             HelpDeskManager, Ads::AdManager>();
  waves.Begin();
  RemoteConfig().Initialize();
  DataCollectionManager().Initialize();
  OnManagersCreated.Raise();
}

bool MarketingSDK::IsConnectedToInternet() {
  return Engine::Loop::Of<NetworkWatch>().Last() != Engine::Reachability::None;
}

void MarketingSDK::ShowInfoDialogPanel(const std::string& message) {
  if (InfoDialog && InfoDialog.IsAlive())
    InfoDialog(message);
  else
    SDKLog::Error("Info Dialog Panel not initialized. Canceling show info message request.");
}

void BackendServiceManager::Ping(int, const Engine::Action<bool>& onComplete) {
  onComplete(MarketingSDK::IsConnectedToInternet());
}

RemoteConfigManager& MarketingSDK::RemoteConfig() { return Engine::Loop::Of<RemoteConfigManager>(); }

DataCollectionManager& MarketingSDK::DataCollectionManager() { return Engine::Loop::Of<::DataCollectionManager>(); }

AnalyticsManager& MarketingSDK::Analytics() { return Engine::Loop::Of<AnalyticsManager>(); }

AuthenticationsManager& MarketingSDK::Authentication() { return Engine::Loop::Of<AuthenticationsManager>(); }

Ads::AdManager& MarketingSDK::Ads() { return Engine::Loop::Of<Ads::AdManager>(); }

HelpDeskManager& MarketingSDK::HelpDesk() { return Engine::Loop::Of<HelpDeskManager>(); }

IAP::IAPManager& MarketingSDK::IAP() { return Engine::Loop::Of<IAP::IAPManager>(); }

Notification::NotificationManager& MarketingSDK::NotificationManager() {
  return Engine::Loop::Of<Notification::NotificationManager>();
}

const MarketingSettings& MarketingSDK::Settings() { return *Engine::Loop::Of<LoadedSettings>().Values; }
