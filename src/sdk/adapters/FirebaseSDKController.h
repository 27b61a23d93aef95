#pragma once
#include <optional>

#include "engine/frame/Loop.h"
#include "sdk/core/PlatformBase.h"

// Starts Firebase once for all of its adapters, and calls them back when it is ready.
class FirebaseSDKController : public CoreControllerBase, public Engine::Service {
 public:
  using Service::Service;

  // Without the libraries that Firebase needs, the callback is never called.
  static void Initialize(bool dataSharable, const MarketingSettings& settings,
                         const Engine::Action<>& completeCallback);
  // Whether Firebase may collect data by itself.
  static void SetDataSharable(bool dataSharable);
  static bool IsInitialized() { return Current()._initializeStatus == InitializeStatus::Initialized; }

  // Both are empty until Firebase has answered. The token is a secret.
  static const std::string& InstallationsId() { return Current()._installationsId; }

 private:
  static FirebaseSDKController& Current() { return Engine::Loop::Of<FirebaseSDKController>(); }
  void OnDependenciesChecked(const std::string& unavailableReason, bool dataSharable);

  InitializeStatus _initializeStatus = InitializeStatus::None;
  std::string _installationsId, _installationsToken;
  std::optional<bool> _isCollecting;
  Engine::Event<> _onInitializeFinished;
};
