/*
 * Notes each Firebase call with Calls::Note and sends nothing to a service. The methods with a
 * callback reply through Answer, and the others end with the note. A start can be made to fail by
 * setting missingDependency.
 */
#include "sdk/adapters/FirebaseClient.h"

#include "engine/data/Bytes.h"

using Engine::Calls;

void FirebaseClient::CheckAndFixDependencies(const Engine::Action<std::string>& done) {
  Calls::Note("Firebase.CheckAndFixDependencies");
  // The member is read when the answer is given, not when the call is made, so a value set in
  // between still counts.
  Answer([this, done] { done(missingDependency); });
}

void FirebaseClient::SetLogLevel(SDKLog::Level level) { Calls::Note("Firebase.SetLogLevel", Engine::EnumName(level)); }

void FirebaseClient::GetInstallationId(const Engine::Action<std::string>& done) {
  Calls::Note("Firebase.GetInstallationId");
  Answer([done] { done(KeptServiceId("Firebase")); });
}

void FirebaseClient::GetInstallationToken(const Engine::Action<std::string>& done) {
  Calls::Note("Firebase.GetInstallationToken");
  // Each request gives a new token, while the installation id above comes from KeptServiceId.
  Answer([done] { done("local-" + Engine::RandomUuid()); });
}

void FirebaseClient::SetAnalyticsCollectionEnabled(bool isEnabled) {
  Calls::Note("Firebase.SetAnalyticsCollectionEnabled", isEnabled);
}

void FirebaseClient::LogEvent(const std::string& name, const AnalyticsPlatformBase::Params& params) {
  Calls::Note("Firebase.LogEvent", name, JoinParams(params));
}

void FirebaseClient::SetUserId(const std::string& userId) { Calls::Note("Firebase.SetUserId", userId); }

void FirebaseClient::SetUserProperty(const std::string& name, const std::string& value) {
  Calls::Note("Firebase.SetUserProperty", name, value);
}
