/*
 * Starts Firebase a single time, however many adapters ask for it. Their callbacks gather in an
 * event while the dependencies are checked, and are raised together once Firebase is ready; later
 * callers are called back at once. The status moves from none to working to initialized, and it
 * stays at working when dependencies are missing.
 */
#include "sdk/adapters/FirebaseSDKController.h"

#include "sdk/adapters/FirebaseClient.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/services/AdminPanel.h"

void FirebaseSDKController::Initialize(bool dataSharable, const MarketingSettings& settings,
                                       const Engine::Action<>& completeCallback) {
  FirebaseSDKController& controller = Current();
  if (IsInitialized()) return completeCallback();
  controller._onInitializeFinished.Add(completeCallback);
  // The exchange yields the previous status: the first caller gets None and starts the check,
  // while a second one gets InitializeWorking and returns with its callback already queued.
  if (std::exchange(controller._initializeStatus, InitializeStatus::InitializeWorking) != InitializeStatus::None)
    return;
  SDKLog::Info("Firebase CheckAndFixDependenciesAsync method is being called.");
  FirebaseClient& client = FirebaseClient::Current();
  client.SetLogLevel(settings.LogLevel == SDKLog::Level::None ? SDKLog::Level::Error : settings.LogLevel);
  client.CheckAndFixDependencies({&controller, [&controller, dataSharable](const std::string& unavailableReason) {
                                    controller.OnDependenciesChecked(unavailableReason, dataSharable);
                                  }});
}

void FirebaseSDKController::OnDependenciesChecked(const std::string& unavailableReason, bool dataSharable) {
  if (!unavailableReason.empty())
    return SDKLog::Error("Could not resolve all Firebase dependencies: " + unavailableReason);
  // Must come before SetDataSharable, which ignores calls until the status is Initialized.
  _initializeStatus = InitializeStatus::Initialized;
  SetDataSharable(dataSharable);
  SDKLog::Info("Firebase Initialize Finished");
  FirebaseClient& client = FirebaseClient::Current();
  client.GetInstallationId({this, [this](const std::string& id) {
                              _installationsId = id;
                              SDKLog::Info("Firebase Installations Id : " + id);
                              AdminPanel::AddAdminPanelItemWithLineItem("Firebase Installations Id", id);
                            }});
  client.GetInstallationToken({this, [this](const std::string& token) { _installationsToken = token; }});
  // The event is emptied before it is raised, so a waiting callback runs once. It does not wait
  // for the id or the token requested above.
  std::exchange(_onInitializeFinished, {}).Raise();
}

void FirebaseSDKController::SetDataSharable(bool dataSharable) {
  // The optional is empty at first and so differs from true as well as false: the first call
  // always reaches Firebase, and later ones only when the choice changes.
  if (IsInitialized() && std::exchange(Current()._isCollecting, dataSharable) != dataSharable)
    FirebaseClient::Current().SetAnalyticsCollectionEnabled(dataSharable);
}
