#pragma once
#include "engine/base/Describe.h"
#include "engine/base/Event.h"

struct MarketingSettings;
namespace Engine {
class Component;
}

// Of what several adapters of one vendor share.
class CoreControllerBase {};
BOOST_DEFINE_ENUM_CLASS(InitializeStatus, None, InitializeWorking, Initialized, NotInitialized)

// What a manager reaches a service elsewhere through. An adapter installs itself under the base of its kind:
//
//   static const Engine::RegisterKind<AdPlatformBase, FilmsPlatform> module("Films");
//
// Where none is installed the manager takes a dummy.
class PlatformBase : public Engine::Tracked {
 public:
  bool IsInitialized() const { return _isInitialized; }
  Engine::Event<> OnInitializeFinished;

 protected:
  static Engine::Component& HostHandler();  // runs routines for as long as the game does
  static const MarketingSettings& Settings();

  void InitializeFinished();
  static void LogDummy(const char* operation = __builtin_FUNCTION());

 private:
  bool _isInitialized = false;
};
