#pragma once
#include "engine/data/Record.h"
#include "sdk/core/IntegrationChecker.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "sdk/core/analytics/AppTrackingPlatformBase.h"
#include "sdk/core/analytics/CrashMonitoringManager.h"
#include "sdk/core/notification/RemoteNotificationPlatformBase.h"
#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"
#include "sdk/core/services/AuthenticationsPlatformBase.h"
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
  ~WithoutModules() { Engine::Kinds<Base>::All() = _modules; }

 private:
  const std::vector<typename Engine::Kinds<Base>::Kind> _modules = std::exchange(Engine::Kinds<Base>::All(), {});
};

// A fixture that starts the SDK with the test's own settings and adapters.
class ModuleTest : public GameTest, public Tracked {
 protected:
  ModuleTest() { UseSettings("{}"); }
  ~ModuleTest() override {
    for (const auto remove : _removals) remove();
  }

  template <class Base, class T>
  void Install(const char* name = "Test") {
    Engine::RegisterKind<Base, T> kind(name);
    _removals.push_back([] { Engine::Kinds<Base>::All().clear(); });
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
  std::vector<void (*)()> _removals;
  const WithoutModules<AnalyticsPlatformBase> _noAnalytics;
  const WithoutModules<AppTrackingPlatformBase> _noAppTracking;
  const WithoutModules<AuthenticationsPlatformBase> _noAuthentications;
  const WithoutModules<CrashMonitoringPlatformBase> _noCrashMonitoring;
  const WithoutModules<IIntegrationCheck> _noIntegrationChecks;
  const WithoutModules<RemoteConfigPlatformBase> _noRemoteConfig;
  const WithoutModules<RemoteNotificationPlatformBase> _noRemoteNotification;
};
