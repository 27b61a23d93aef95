/*
 * Turns every kind of analytics call into a named event for one service. Level, banner, request
 * and ad events all go through LogGenericEvent or LogGenericEventWithParams, which hand over to
 * the SendEvent that a derived adapter supplies and then write a log line. An adapter therefore
 * needs only SendEvent to cover all of these.
 */
#pragma once
#include "sdk/core/analytics/AdEventTuples.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "sdk/core/util/SDKLog.h"

// The base of the adapters for services whose events have a name and any parameters. The steps of an ad are events too.
class EventServicePlatform : public AnalyticsPlatformBase {
 public:
  void LogGenericEvent(const std::string& key) override {
    SendEvent(key, {});
    // Written once SendEvent has returned. It does not show that the service has received the
    // event.
    SDKLog::Info(Engine::Format("{0}, log event with key '{1}' sent.", _service, key));
  }
  void LogGenericEventWithParams(const std::string& key, const Params& params) override {
    // An empty map is logged as an error and the event is dropped, not sent without parameters.
    if (params.empty())
      return SDKLog::Error(
          Engine::Format("{0}, no parameters found to send with event, use LogGenericEvent instead.", _service));
    SendEvent(key, params);
    SDKLog::Info(Engine::Format("{0}, parametered log event with key '{1}' sent.", _service, key));
  }
  void LogLevelEvent(int levelProgressIndex, const std::string& levelId, const std::string& levelSessionId,
                     LevelStatus status, std::optional<float> time, const std::optional<Params>& params) override {
    LogGenericEventWithParams(LevelEventKey,
                              LevelEventParams(levelProgressIndex, levelId, levelSessionId, status, time, params));
  }

 protected:
  explicit EventServicePlatform(const char* service) : _service(service) {}

  virtual void SendEvent(const std::string& name, const Params& params) = 0;

  void LogBannerAd(AdStep step, Text /*platformId*/, Text /*adUnitId*/) override {
    // The last branch takes every step other than the three tested, so a step added to AdStep
    // would be reported as a click until it gets its own branch.
    LogGenericEvent(step == AdStep::LoadRequested ? "BannerAdLoadRequested"
                    : step == AdStep::Loaded      ? "BannerAdLoaded"
                    : step == AdStep::Shown       ? "BannerAdShown"
                                                  : "BannerAdClicked");
  }
  void LogAdRequest(AdType type) override { LogGenericEvent(AdRequestEvent(type)); }
  // The event name comes from the ad record itself, so the type and step are left unused here.
  void LogAd(AdType, AdStep, const AdSuccessEvent& ad) override {
    LogGenericEventWithParams(ad.AdEventName,
                              Brivanta::MarketingSDK::Core::Utilities::Analytics::Utils::CreateAdSuccessEventTuple(ad));
  }
  void LogAd(AdType, AdStep, const AdErrorEvent& ad) override {
    LogGenericEventWithParams(ad.AdEventName,
                              Brivanta::MarketingSDK::Core::Utilities::Analytics::Utils::CreateAdErrorEventTuple(ad));
  }

 private:
  // Only the pointer is kept, so the text must outlive the adapter. A string literal does.
  const char* _service;  // its name in the log
};
