#pragma once
#include "engine/frame/Loop.h"
#include "sdk/core/PlatformBase.h"

// Starts the client of the social network once for all of its adapters.
class FacebookSDKController : public CoreControllerBase, public Engine::Service {
 public:
  using Service::Service;

  // The callback receives whether the client has started. A start without keys fails for the rest of the run, and later
  // calls are ignored.
  static void Initialize(bool dataSharable, const Engine::Action<bool>& completeCallback);
  static void DataSharableChanged(bool dataSharable);
  static bool IsInitialized() { return Current()._initializeStatus == InitializeStatus::Initialized; }
  static void Resume();  // the player has returned to the game

 private:
  static FacebookSDKController& Current() { return Engine::Loop::Of<FacebookSDKController>(); }
  void Start();
  void ApplyDataSharable() const;
  void OnStarted();
  void Finish(InitializeStatus status);

  InitializeStatus _initializeStatus = InitializeStatus::None;
  bool _dataSharable = false;
  Engine::Event<bool> _onInitializeFinished;
};
