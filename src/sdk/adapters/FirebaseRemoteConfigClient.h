#pragma once
#include "engine/frame/Time.h"
#include "engine/net/Http.h"
#include "sdk/adapters/ServiceClient.h"
#include "sdk/core/remote_config/RemoteConfigPlatformBase.h"

// Firebase's remote config. Without the real service the values come from the game's backend. The activated ones are
// kept on the device, so the next start has them at once, also offline.
class FirebaseRemoteConfigClient : public ServiceClient<FirebaseRemoteConfigClient> {
 public:
  using Values = RemoteConfigPlatformBase::Values;

  enum class FetchStatus { Success, Failure, Pending };
  enum class FetchFailure { None, Throttled, Error };
  struct FetchInfo {
    FetchStatus Status = FetchStatus::Pending;
    FetchFailure Failure = FetchFailure::None;
    Engine::DateTime ThrottledUntil, LastSuccess;  // UTC
  };

  virtual void SetDefaults(const Values& defaults, const Engine::Action<>& done);
  virtual std::string GetValue(const std::string& key) const;  // the activated value, or else the default
  virtual void Fetch(double greatestAge, const Engine::Action<ServiceOutcome>& done);
  virtual FetchInfo Info() const { return _info; }  // of the last fetch
  // Makes the fetched values the current ones. Answers with the error, or with an empty text.
  virtual void Activate(const Engine::Action<std::string>& done);

 private:
  Values _defaults, _active;
  std::string _fetched;
  FetchInfo _info;
};
