#pragma once
#include "sdk/adapters/LocalClient.h"
#include "sdk/adapters/firebase/FirebaseClient.h"

// Takes the place of Firebase on this device. It makes up an installation id and sends nothing.
class LocalFirebaseClient : public LocalClient, public FirebaseClient {
 public:
  using LocalClient::LocalClient;

  std::string missingDependency;  // if set, Firebase cannot start

  void CheckAndFixDependencies(const Engine::Action<std::string>& done) override;
  void SetLogLevel(SDKLog::Level level) override;
  void GetInstallationId(const Engine::Action<std::string>& done) override;
  void GetInstallationToken(const Engine::Action<std::string>& done) override;

  void SetAnalyticsCollectionEnabled(bool isEnabled) override;
  void LogEvent(const std::string& name, const AnalyticsPlatformBase::Params& params) override;
  void SetUserId(const std::string& userId) override;
  void SetUserProperty(const std::string& name, const std::string& value) override;
};

// Takes the place of the push service. Messages come only from tests.
class LocalFirebaseMessagingClient : public LocalClient, public FirebaseMessagingClient {
 public:
  using LocalClient::LocalClient;

  Outcome outcome;  // of the next requests

  void SetTokenRegistrationOnInitEnabled(bool isEnabled) override;
  void GetToken(const Engine::Action<std::string, Outcome>& done) override;
  void Subscribe(const std::string& topic, const Engine::Action<Outcome>& done) override;
  void Unsubscribe(const std::string& topic, const Engine::Action<Outcome>& done) override;
};
