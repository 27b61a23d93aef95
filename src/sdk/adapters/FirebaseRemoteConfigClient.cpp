/*
 * Serves remote config as texts in stages: the defaults handed in, the raw body of the last
 * successful fetch, and the activated values, which lookups prefer. A fetch changes only the raw
 * body and the status; lookups see new values once Activate has parsed them. Activate also stores
 * the body in the preferences, where SetDefaults finds it at the next start.
 */
#include "sdk/adapters/FirebaseRemoteConfigClient.h"

#include "engine/storage/Preferences.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Calls;
using Engine::Preferences;

namespace {
constexpr const char* ActiveValuesKey = "MarketingSDK_ActiveRemoteConfig";
constexpr double FetchTimeout = 8;
}  // namespace

void FirebaseRemoteConfigClient::SetDefaults(const Values& defaults, const Engine::Action<>& done) {
  Calls::Note("FirebaseRemoteConfig.SetDefaults");
  _defaults = defaults;
  try {
    // If this throws, the assignment does not happen: _active stays as it was and done still runs,
    // so a damaged text does not stop the start.
    _active = LocalRemoteConfigPlatform::Parse(Preferences::GetText(ActiveValuesKey, "{}"));
  } catch (const std::exception& error) {
    SDKLog::Error(Engine::Format("The kept remote config is unreadable: {0}", error.what()));
  }
  done();
}

std::string FirebaseRemoteConfigClient::GetValue(const std::string& key) const {
  if (const auto active = _active.find(key); active != _active.end()) return active->second;
  const auto otherwise = _defaults.find(key);
  return otherwise == _defaults.end() ? "" : otherwise->second;
}

void FirebaseRemoteConfigClient::Fetch(double greatestAge, const Engine::Action<ServiceOutcome>& done) {
  Calls::Note("FirebaseRemoteConfig.Fetch", greatestAge);
  const auto finish = [this, done](const Engine::HttpAnswer& answer) {
    const bool isSuccess = answer.IsSuccess();
    // The status must be set before done runs, because the callback may read Info() to decide
    // whether to activate. A failure leaves LastSuccess and _fetched alone.
    _info.Status = isSuccess ? FetchStatus::Success : FetchStatus::Failure;
    _info.Failure = isSuccess ? FetchFailure::None : FetchFailure::Error;
    if (isSuccess) {
      _info.LastSuccess = Engine::Time::Utc();
      _fetched = answer.Body;
    }
    done(isSuccess ? ServiceOutcome() : ServiceOutcome{.Errors = {Engine::Format("status {0}", answer.Status)}});
  };
  if (BackendServers::All().empty()) return finish({});
  BackendServers::Get("/remote-config", FetchTimeout, {this, finish});
}

void FirebaseRemoteConfigClient::Activate(const Engine::Action<std::string>& done) {
  Calls::Note("FirebaseRemoteConfig.Activate");
  try {
    _active = LocalRemoteConfigPlatform::Parse(_fetched);
  } catch (const std::exception& error) {
    return done(Engine::Format("The fetched remote config is unreadable: {0}", error.what()));
  }
  // Writes only a text that differs. A fetched "{}" with nothing kept equals the fallback and is
  // not stored.
  if (_fetched != Preferences::GetText(ActiveValuesKey, "{}")) Preferences::SetText(ActiveValuesKey, _fetched);
  done("");
}
