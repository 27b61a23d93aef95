#pragma once
#include "engine/data/Record.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "support/AssetFolder.h"
#include "support/GameTest.h"

// An adapter of a test, which the test can reach.
template <class T>
struct Reachable {
  // It is no T yet while it is being made.
  struct Newest {
    Reachable* Base;
    T* operator->() const { return static_cast<T*>(Base); }
  };
  static inline Newest Made{};
  Reachable() { Made.Base = this; }
};

// The services with the settings and adapters that a test gives them.
class ModuleTest : public GameTest, public Tracked {
 protected:
  ModuleTest() { UseSettings("{}"); }
  ~ModuleTest() override {
    for (const auto remove : _removals) remove();
    Engine::Kinds<AnalyticsPlatformBase>::All() = _analyticsModules;
  }

  template <class Base, class T>
  void Install(const char* name = "Test") {
    Engine::RegisterKind<Base, T> kind(name);
    _removals.push_back([] { Engine::Kinds<Base>::All().clear(); });
  }
  void UseSettings(const std::string& json) { Assets.Write("MarketingSettings.json", json); }

  // As a new process would, which finds what the last one has saved.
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
};
