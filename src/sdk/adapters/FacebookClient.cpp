/*
 * Notes each call with Calls::Note and contacts no service. The requests that take a callback pass
 * it to Answer with a fixed result, and the other calls end with the note. This client never holds
 * an access token, so a login completes without the player being logged in.
 */
#include "sdk/adapters/FacebookClient.h"

using Engine::Calls;

void FacebookClient::Start(const std::string& appId, const std::string&, const Engine::Action<>& onComplete) {
  Calls::Note("Facebook.Start", appId);
  // Set before the answer, because FacebookSDKController::OnStarted asks IsStarted to learn
  // whether the start has worked.
  _isStarted = true;
  Answer([onComplete] { onComplete(); });
}

void FacebookClient::ActivateApp() { Calls::Note("Facebook.ActivateApp"); }
void FacebookClient::SetAutomaticEvents(bool isOn) { Calls::Note("Facebook.SetAutomaticEvents", isOn); }
void FacebookClient::SetAdvertiserIdCollection(bool isOn) { Calls::Note("Facebook.SetAdvertiserIdCollection", isOn); }
void FacebookClient::SetAdvertiserTracking(bool isOn) { Calls::Note("Facebook.SetAdvertiserTracking", isOn); }

void FacebookClient::LogEvent(const std::string& name, std::optional<float> valueToSum,
                              const AnalyticsPlatformBase::Params& parameters) {
  // A missing sum is noted as an empty text, so it differs from a sum of zero.
  Calls::Note("Facebook.LogEvent", name, valueToSum ? Engine::ToText(*valueToSum) : "", JoinParams(parameters));
}

void FacebookClient::LogIn(const std::vector<std::string>& readPermissions, const Engine::Action<>& onComplete) {
  std::string permissions;
  // Puts a space between the names but none in front: "public_profile" and "user_friends" give
  // "public_profile user_friends".
  for (const std::string& each : readPermissions) permissions += (permissions.empty() ? "" : " ") + each;
  Calls::Note("Facebook.LogIn", permissions);
  Answer([onComplete] { onComplete(); });
}

void FacebookClient::LogOut() { Calls::Note("Facebook.LogOut"); }

void FacebookClient::RefreshAccessToken(const Engine::Action<std::string>& onComplete) {
  Calls::Note("Facebook.RefreshAccessToken");
  Answer([onComplete] { onComplete(""); });
}

void FacebookClient::Get(const std::string& query, const Engine::Action<std::string>& onComplete) {
  Calls::Note("Facebook.Get", query);
  // An empty text stands for a failed query, so callers take their failure path.
  Answer([onComplete] { onComplete(""); });
}
