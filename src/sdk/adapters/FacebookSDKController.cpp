/*
 * Lets several adapters share one start of FacebookClient. The first Initialize begins the start,
 * and those that come while it runs only add their callback. Each way out of a start goes through
 * Finish, which sets the status and raises the waiting callbacks. The consent is kept here too,
 * and it is applied after the start and again at each change.
 */
#include "sdk/adapters/FacebookSDKController.h"

#include "sdk/adapters/FacebookClient.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"

void FacebookSDKController::Initialize(bool dataSharable, const Engine::Action<bool>& completeCallback) {
  FacebookSDKController& core = Current();
  if (IsInitialized()) return completeCallback(true);
  if (core._initializeStatus == InitializeStatus::NotInitialized) return;
  // Added before Start, which may call Finish before it returns, as it does when a key is missing.
  // A callback added later would then be left waiting.
  core._onInitializeFinished.Add(completeCallback);
  if (core._initializeStatus == InitializeStatus::InitializeWorking) return;
  core._dataSharable = dataSharable;
  core.Start();
}

void FacebookSDKController::Start() {
  // Set before the client is called, so that a further Initialize joins this start and does not
  // begin a second one.
  _initializeStatus = InitializeStatus::InitializeWorking;
  SDKLog::Info("Facebook Core, sdk is initializing");
  FacebookClient& client = FacebookClient::Current();
  const MarketingSettings::Configs& keys = MarketingSDK::Settings().SDKConfigs;
  if (client.NeedsKeys() && (keys.FacebookAppId.empty() || keys.FacebookClientToken.empty())) {
    SDKLog::Warning(keys.FacebookAppId.empty()
                        ? "Facebook Core, Facebook app id not set canceling initialization."
                        : "Facebook Core, Facebook Client Token not set canceling initialization.");
    // Unlike None, this status is final: Initialize returns early when it finds it.
    return Finish(InitializeStatus::NotInitialized);
  }
  SDKLog::Info("Facebook Core, starting SDK initialize.");
  client.Start(keys.FacebookAppId, keys.FacebookClientToken, {this, &FacebookSDKController::OnStarted});
}

void FacebookSDKController::OnStarted() {
  if (!FacebookClient::Current().IsStarted()) {
    SDKLog::Error("Facebook Core, failed to initialize SDK.");
    return Finish(InitializeStatus::None);  // the next request tries again
  }
  ApplyDataSharable();
  if (_dataSharable) FacebookClient::Current().ActivateApp();
  SDKLog::Info("Facebook Core, SDK initialized.");
  Finish(InitializeStatus::Initialized);
}

void FacebookSDKController::Finish(InitializeStatus status) {
  _initializeStatus = status;
  // The status is set first because IsInitialized reads it for the result. The event is emptied
  // before it is raised, so each callback runs once, and one that calls Initialize again adds to a
  // fresh event.
  std::exchange(_onInitializeFinished, {}).Raise(IsInitialized());
}

void FacebookSDKController::DataSharableChanged(bool dataSharable) {
  // Stored even while the client is still starting, so that OnStarted applies the newest value.
  Current()._dataSharable = dataSharable;
  if (IsInitialized()) Current().ApplyDataSharable();
}

void FacebookSDKController::ApplyDataSharable() const {
  FacebookClient::Current().SetAutomaticEvents(_dataSharable);
  FacebookClient::Current().SetAdvertiserIdCollection(_dataSharable);
}

void FacebookSDKController::Resume() {
  if (!IsInitialized() || !Current()._dataSharable) return;
  SDKLog::Info("Facebook, SDK already initialized, calling Activate App.");
  FacebookClient::Current().ActivateApp();
}
