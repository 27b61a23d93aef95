/*
 * Forwards analytics events to FacebookClient and keeps the consent that decides what may be sent.
 * Initialize stores the consent and gives OnClientStarted to FacebookSDKController, which calls it
 * when the shared start has ended. OnClientStarted applies the tracking switches before it reports
 * the platform ready, and later consent changes go through the same ApplyTrackingSettings. Generic
 * events are checked against the stored consent on each call.
 */
#include "engine/data/Record.h"
#include "sdk/adapters/FacebookClient.h"
#include "sdk/adapters/FacebookSDKController.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/analytics/EventServicePlatform.h"

namespace {

// Sends generic, level and ad events to the social network.
class FacebookAnalyticsPlatform : public EventServicePlatform {
 public:
  FacebookAnalyticsPlatform() : EventServicePlatform("Facebook") {}
  AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Facebook; }

  void Initialize(const UnifiedConsentStatus& consentStatus) override {
    // An empty app id stops the start only for a client that needs keys. The controller also
    // checks the client token, so passing this test does not yet mean that the client will start.
    if (FacebookClient::Current().NeedsKeys() && Settings().SDKConfigs.FacebookAppId.empty())
      return SDKLog::Warning("Facebook, Facebook app id not set canceling initialization.");
    SDKLog::Info("Facebook, starting SDK initialize.");
    // Stored before the controller is called: if the client already runs, the callback comes at
    // once, and OnClientStarted reads this field.
    _consentStatus = consentStatus;
    FacebookSDKController::Initialize(consentStatus.dataSharable, {this, &FacebookAnalyticsPlatform::OnClientStarted});
  }
  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    _consentStatus = consentStatus;
    // Before the start the new consent is only stored, and OnClientStarted applies it later.
    if (FacebookSDKController::IsInitialized()) ApplyTrackingSettings();
  }
  void OnApplicationPause(bool isPaused) override {
    if (!isPaused) FacebookSDKController::Resume();
  }

  // The client has no switch for these, so a refusal ends them here.
  void LogGenericEvent(const std::string& key) override {
    if (_consentStatus.dataSharable) EventServicePlatform::LogGenericEvent(key);
  }
  void LogGenericEventWithParams(const std::string& key, const Params& params) override {
    if (_consentStatus.dataSharable) EventServicePlatform::LogGenericEventWithParams(key, params);
  }
  void LogGenericEventWithValue(const std::string& key, float value, const Params& params) override {
    if (!_consentStatus.dataSharable) return;
    // The value goes in the client's own argument for a sum, not among the parameters.
    FacebookClient::Current().LogEvent(key, value, params);
    SDKLog::Info(Engine::Format("Facebook, parametered log event with key '{0}' : value '{1}' sent.", key, value));
  }

 protected:
  void SendEvent(const std::string& name, const Params& params) override {
    // The empty braces mean "no sum", which the client can tell from a sum of zero.
    FacebookClient::Current().LogEvent(name, {}, params);
  }
  using EventServicePlatform::LogAd;
  // Drops missed opportunities and leaves the other steps to the base class. Without the using
  // line above, this overload would hide the other LogAd methods.
  void LogAd(AdType type, AdStep step, const AdErrorEvent& ad) override {
    if (step != AdStep::MissedOpportunity) EventServicePlatform::LogAd(type, step, ad);
  }

 private:
  void OnClientStarted(bool isInitialized) {
    if (!isInitialized) return SDKLog::Error("Facebook, failed to initialize SDK.");
    ApplyTrackingSettings();
    if (_consentStatus.dataSharable) FacebookClient::Current().ActivateApp();
    SDKLog::Info("Facebook, SDK initialized.");
    InitializeFinished();
  }

  void ApplyTrackingSettings() {
    FacebookClient& client = FacebookClient::Current();
    const ATTStatus status = _consentStatus.attConsentStatus;
    client.SetAutomaticEvents(_consentStatus.dataSharable);
    client.SetAdvertiserIdCollection(_consentStatus.dataSharable);
    // NotAvailable counts as permission, but consent is still needed below: NotAvailable with
    // dataSharable true turns tracking on, Authorized with dataSharable false turns it off.
    const bool isTrackingAllowed = status == ATTStatus::Authorized || status == ATTStatus::NotAvailable;
    client.SetAdvertiserTracking(isTrackingAllowed && _consentStatus.dataSharable);
  }

  UnifiedConsentStatus _consentStatus;
};

const Engine::RegisterKind<AnalyticsPlatformBase, FacebookAnalyticsPlatform> facebookAnalytics("Facebook");

}  // namespace
