#pragma once
#include "engine/data/Record.h"
#include "engine/device/Calls.h"
#include "sdk/core/IntegrationChecker.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "sdk/core/analytics/AppTrackingPlatformBase.h"
#include "sdk/core/analytics/CrashMonitoringManager.h"
#include "sdk/core/consent/ConsentPlatforms.h"
#include "sdk/core/notification/RemoteNotificationPlatformBase.h"
#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"
#include "sdk/core/services/AuthenticationsPlatformBase.h"
#include "sdk/core/services/HelpDeskPlatformBase.h"
#include "support/AssetFolder.h"
#include "support/GameTest.h"

// A mixin that lets a test reach the newest instance of its adapter T through `Made`.
template <class T>
struct LatestInstance {
  // Casts on use, because the object is not yet a T while this base is constructed.
  struct Newest {
    LatestInstance* Base;
    T* operator->() const { return static_cast<T*>(Base); }
  };
  static inline Newest Made{};
  LatestInstance() { Made.Base = this; }
};

// Takes the game's own adapters out while it exists.
template <class Base>
class WithoutModules {
 public:
  using Modules = std::vector<typename Engine::Kinds<Base>::Kind>;

  WithoutModules() { TakenOut = std::exchange(Engine::Kinds<Base>::All(), {}); }
  ~WithoutModules() { Engine::Kinds<Base>::All() = std::move(TakenOut); }
  WithoutModules(const WithoutModules&) = delete;

  static inline Modules TakenOut;
};

// A fixture that starts the SDK with the test's own settings and adapters.
class ModuleTest : public GameTest, public Tracked {
 protected:
  ModuleTest() { UseSettings("{}"); }
  ~ModuleTest() override {
    for (; !_restorations.empty(); _restorations.pop_back()) _restorations.back()();
  }

  template <class Base, class T>
  void Install(const char* name = "Test") {
    _restorations.push_back([before = Engine::Kinds<Base>::All()] { Engine::Kinds<Base>::All() = before; });
    Engine::RegisterKind<Base, T> kind(name);
  }
  // Installs an adapter of the game itself.
  template <class Base>
  void InstallOwn(const std::string& name) {
    _restorations.push_back([before = Engine::Kinds<Base>::All()] { Engine::Kinds<Base>::All() = before; });
    for (const auto& kind : WithoutModules<Base>::TakenOut)
      if (kind.Name == name) Engine::Kinds<Base>::Add(kind);
  }
  void UseSettings(const std::string& json) { Assets.Write("MarketingSettings.json", json); }

  // Starts the SDK like a new process, which loads what the previous one saved.
  void Start() {
    World.reset();
    World.emplace();
    MarketingSDK::Start();
    World->Run(0.1);
  }

  AssetFolder Assets;

 private:
  std::vector<std::function<void()>> _restorations;
  const WithoutModules<AnalyticsPlatformBase> _noAnalytics;
  const WithoutModules<ATTPlatformBase> _noTrackingTransparency;
  const WithoutModules<AppTrackingPlatformBase> _noAppTracking;
  const WithoutModules<AuthenticationsPlatformBase> _noAuthentications;
  const WithoutModules<CMPPlatformBase> _noConsentDialog;
  const WithoutModules<CrashMonitoringPlatformBase> _noCrashMonitoring;
  const WithoutModules<GDPRPlatformBase> _noRegionCheck;
  const WithoutModules<HelpDeskPlatformBase> _noHelpDesk;
  const WithoutModules<IIntegrationCheck> _noIntegrationChecks;
  const WithoutModules<RemoteConfigPlatformBase> _noRemoteConfig;
  const WithoutModules<RemoteNotificationPlatformBase> _noRemoteNotification;
};
