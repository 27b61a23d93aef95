#pragma once
#include "sdk/adapters/ServiceClient.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "sdk/core/util/SDKLog.h"

// Firebase itself and its analytics.
class FirebaseClient : public ServiceClient<FirebaseClient> {
 public:
  std::string missingDependency;  // if set, Firebase cannot start

  // Answers with the reason why Firebase cannot be used, or with an empty text.
  virtual void CheckAndFixDependencies(const Engine::Action<std::string>& done);
  virtual void SetLogLevel(SDKLog::Level level);
  virtual void GetInstallationId(const Engine::Action<std::string>& done);
  virtual void GetInstallationToken(const Engine::Action<std::string>& done);

  virtual void SetAnalyticsCollectionEnabled(bool isEnabled);
  virtual void LogEvent(const std::string& name, const AnalyticsPlatformBase::Params& params);
  virtual void SetUserId(const std::string& userId);
  virtual void SetUserProperty(const std::string& name, const std::string& value);
};
