/*
 * Stands in for Firebase and its push service by recording each call in Engine::Calls. Requests
 * that take a callback are answered later through LocalClient::Answer, and the setters only leave
 * their record. How a request ends is decided by the public fields missingDependency and outcome.
 */
#include "sdk/adapters/firebase/LocalFirebaseClient.h"

#include "engine/data/Bytes.h"

using Engine::Calls;

FirebaseClient& FirebaseClient::Current() { return Engine::Loop::Of<LocalFirebaseClient>(); }
// A service of its own, with its own answerFrames: silencing the push requests leaves those of
// FirebaseClient answered.
FirebaseMessagingClient& FirebaseMessagingClient::Current() { return Engine::Loop::Of<LocalFirebaseMessagingClient>(); }

void LocalFirebaseClient::CheckAndFixDependencies(const Engine::Action<std::string>& done) {
  Calls::Note("Firebase.CheckAndFixDependencies");
  // The field is read when the answer is given, so a value set after the request but before the
  // answer still counts.
  Answer([this, done] { done(missingDependency); });
}

void LocalFirebaseClient::SetLogLevel(SDKLog::Level level) {
  Calls::Note("Firebase.SetLogLevel", Engine::EnumName(level));
}

void LocalFirebaseClient::GetInstallationId(const Engine::Action<std::string>& done) {
  Calls::Note("Firebase.GetInstallationId");
  // Stored in the preferences, so each request gets the same id, even after a restart.
  Answer([done] { done(KeptId("LocalFirebase_InstallationId")); });
}

void LocalFirebaseClient::GetInstallationToken(const Engine::Action<std::string>& done) {
  Calls::Note("Firebase.GetInstallationToken");
  // Unlike the id, the token is not stored, and two requests get two different ones.
  Answer([done] { done("local-" + Engine::RandomUuid()); });
}

void LocalFirebaseClient::SetAnalyticsCollectionEnabled(bool isEnabled) {
  Calls::Note("Firebase.SetAnalyticsCollectionEnabled", isEnabled);
}

void LocalFirebaseClient::LogEvent(const std::string& name, const AnalyticsPlatformBase::Params& params) {
  Calls::Note("Firebase.LogEvent", name, JoinParams(params));
}

void LocalFirebaseClient::SetUserId(const std::string& userId) { Calls::Note("Firebase.SetUserId", userId); }

void LocalFirebaseClient::SetUserProperty(const std::string& name, const std::string& value) {
  Calls::Note("Firebase.SetUserProperty", name, value);
}

void LocalFirebaseMessagingClient::SetTokenRegistrationOnInitEnabled(bool isEnabled) {
  Calls::Note("FirebaseMessaging.SetTokenRegistrationOnInitEnabled", isEnabled);
}

void LocalFirebaseMessagingClient::GetToken(const Engine::Action<std::string, Outcome>& done) {
  Calls::Note("FirebaseMessaging.GetToken");
  // The token is handed over even when the outcome holds errors or a cancellation, so the receiver
  // has to look at the outcome first. TokenReceived is not raised by this request.
  Answer([this, done] { done(KeptId("LocalFirebase_PushToken"), outcome); });
}

void LocalFirebaseMessagingClient::Subscribe(const std::string& topic, const Engine::Action<Outcome>& done) {
  Calls::Note("FirebaseMessaging.Subscribe", topic);
  // The topic is only recorded. No list of subscriptions is kept, so subscribing twice gives two
  // records and two answers.
  Answer([this, done] { done(outcome); });
}

void LocalFirebaseMessagingClient::Unsubscribe(const std::string& topic, const Engine::Action<Outcome>& done) {
  Calls::Note("FirebaseMessaging.Unsubscribe", topic);
  Answer([this, done] { done(outcome); });
}
