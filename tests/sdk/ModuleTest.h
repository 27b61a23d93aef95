#pragma once
#include "engine/data/Record.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"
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

// A fixture that starts the SDK with the test's own settings and adapters.
class ModuleTest : public GameTest, public Tracked {
 protected:
  ModuleTest() { UseSettings("{}"); }
  ~ModuleTest() override {
    for (const auto remove : _removals) remove();
    Engine::Kinds<AnalyticsPlatformBase>::All() = _analyticsModules;
    Engine::Kinds<AuthenticationsPlatformBase>::All() = _authenticationsModules;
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
  // The game's own modules are taken out during the test.
  const std::vector<Engine::Kinds<AnalyticsPlatformBase>::Kind> _analyticsModules =
      std::exchange(Engine::Kinds<AnalyticsPlatformBase>::All(), {});
  const std::vector<Engine::Kinds<AuthenticationsPlatformBase>::Kind> _authenticationsModules =
      std::exchange(Engine::Kinds<AuthenticationsPlatformBase>::All(), {});
};
