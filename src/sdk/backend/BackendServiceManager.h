#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/device/DeviceState.h"

// The connection to the maker's servers.
class BackendServiceManager {
 public:
  using UsernameAnswer = Engine::Action<bool, std::vector<std::string>, std::string>;  // success, errorTypes, userData

  using UserData = std::map<std::string, std::string>;

  virtual ~BackendServiceManager() = default;
  virtual const UserData* UserDataDictionary() const { return nullptr; }  // none before the first fetch
  virtual std::string Region() const { return {}; }                       // "us-east-1"
  virtual std::string ServerName() const { return {}; }
  Engine::Event<std::vector<std::string>> OnUserDataUpdated;  // the keys that have changed
  virtual void GetUserDataRequestWithAllKeys(const Engine::Action<bool>& onComplete = {}) { onComplete(false); }
  // Whether the servers answer in time. Where none is set up, it counts whether the device has a network.
  virtual void Ping(int /*timeoutInMilliseconds*/, const Engine::Action<bool>& onComplete) {
    onComplete(Engine::DeviceState::Current().network != Engine::Reachability::None);
  }
  // Tells the backend of a change of what the player owns: `source` is the action behind it.
  virtual void SyncData(const std::string& /*reward*/, const std::string& /*consumeType*/,
                        const std::string& /*source*/, int /*value*/, int /*count*/, bool /*syncImmediately*/) {}
  virtual std::string GetCachedEventsLog() const { return {}; }  // what was told so, for those who help players
  virtual void SetUsername(const std::string& /*username*/, const UsernameAnswer& onComplete = {}) {
    onComplete(false, {}, {});
  }
};
