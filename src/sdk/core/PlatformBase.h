#pragma once
#include "engine/base/Describe.h"
#include "engine/base/Event.h"

struct MarketingSettings;
namespace Engine {
class Component;
}

// The base of controllers that several adapters of one vendor share.
class CoreControllerBase {};
BOOST_DEFINE_ENUM_CLASS(InitializeStatus, None, InitializeWorking, Initialized, NotInitialized)

// The base of the adapters through which managers reach external services. An adapter registers under the base class of
// its type:
//
//   static const Engine::RegisterKind<AdPlatformBase, VideoAdPlatform> module("VideoAds");
//
// If none is registered, the manager uses a dummy.
class PlatformBase : public Engine::Tracked {
 public:
  bool IsInitialized() const { return _isInitialized; }
  Engine::Event<> OnInitializeFinished;

 protected:
  static Engine::Component& HostHandler();  // a component for routines; it lives as long as the game
  static const MarketingSettings& Settings();

  void InitializeFinished();
  void SetIsInitialized() { _isInitialized = true; }  // without the event
  static void LogDummy(const char* operation = __builtin_FUNCTION());

 private:
  bool _isInitialized = false;
};
