/*
 * Answers push message requests without reaching Firebase: calls are noted, and a request with a
 * callback is answered with the public field outcome. No topic is kept here.
 */
#include "sdk/adapters/FirebaseMessagingClient.h"

using Engine::Calls;

void FirebaseMessagingClient::SetTokenRegistrationOnInitEnabled(bool isEnabled) {
  Calls::Note("FirebaseMessaging.SetTokenRegistrationOnInitEnabled", isEnabled);
}

void FirebaseMessagingClient::GetToken(const Engine::Action<std::string, ServiceOutcome>& done) {
  Calls::Note("FirebaseMessaging.GetToken");
  // The outcome is read when the callback runs, not when the request is made, so a change in
  // between counts.
  Answer([this, done] { done(KeptServiceId("FirebaseMessaging"), outcome); });
}

void FirebaseMessagingClient::Subscribe(const std::string& topic, const Engine::Action<ServiceOutcome>& done) {
  Calls::Note("FirebaseMessaging.Subscribe", topic);
  Answer([this, done] { done(outcome); });
}

void FirebaseMessagingClient::Unsubscribe(const std::string& topic, const Engine::Action<ServiceOutcome>& done) {
  Calls::Note("FirebaseMessaging.Unsubscribe", topic);
  Answer([this, done] { done(outcome); });
}
