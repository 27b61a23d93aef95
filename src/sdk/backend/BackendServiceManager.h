#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/data/Json.h"
#include "engine/device/DeviceState.h"
#include "engine/objects/Routine.h"

// One GraphQL request to the backend.
struct BackendQuery {
  std::string JsonKey;  // the member of the response's data that holds the result
  std::string Text;
  Engine::JsonValue Variables;
  bool IsCancelableWhenInBackground = false;
  int Timeout = 0;  // seconds
  bool UsePingTest = false;
  std::optional<Engine::Cancellation> Cancellation;
};

// The client of the game's backend.
// STAND-IN: there is no network transport, sign-in, user data or economy sync; every call ends as it does offline.
class BackendServiceManager {
 public:
  using UsernameAnswer = Engine::Action<bool, std::vector<std::string>, std::string>;  // success, errorTypes, userData
  using UserData = std::map<std::string, std::string>;
  using Variables = Engine::JsonValue::Members;  // {{"action", "info"}, {"level", 12}}

  virtual ~BackendServiceManager() = default;

  // Sends a GraphQL query and reads the JSON text under `jsonKey` as the described record T. `onComplete` is called
  // once, in a later frame. After a failure, a time-out (in seconds) or a cancellation it gets false and a default T.
  template <class T>
  void SendQueryForJson(const std::string& jsonKey, const std::string& query, const Engine::Action<bool, T>& onComplete,
                        const Variables& variables, bool isCancelableWhenInBackground, int timeout, bool usePingTest,
                        const std::optional<Engine::Cancellation>& cancellation = {}) {
    Send({jsonKey, query, variables, isCancelableWhenInBackground, timeout, usePingTest, cancellation},
         [onComplete](const Engine::JsonValue& result) {
           T record{};
           const bool isRead = ReadResult(result, Engine::ValueTypeOf<T>(), &record);
           onComplete(isRead, isRead ? record : T{});
         });
  }

  virtual const UserData* UserDataDictionary() const { return nullptr; }  // null before the first fetch
  virtual std::string Region() const { return {}; }                       // for example "us-east-1"
  virtual std::string ServerName() const { return {}; }
  Engine::Event<std::vector<std::string>> OnUserDataUpdated;  // the keys that have changed
  virtual void GetUserDataRequestWithAllKeys(const Engine::Action<bool>& onComplete = {}) { onComplete(false); }
  // Reports whether the backend answers in time. Without a configured host it reports whether the device has a network.
  virtual void Ping(int /*timeoutInMilliseconds*/, const Engine::Action<bool>& onComplete) {
    onComplete(Engine::DeviceState::Current().network != Engine::Reachability::None);
  }
  // Records one economy change for the backend. `source` is the action that caused it.
  virtual void SyncData(const std::string& /*reward*/, const std::string& /*consumeType*/,
                        const std::string& /*source*/, int /*value*/, int /*count*/, bool /*syncImmediately*/) {}
  // Asks for fresh catalogue entries of the comma-separated placements. They arrive as a catalogue update.
  virtual void RequestIAPInfoUpdate(const std::string& /*placements*/) {}
  // The cached economy changes as text, for help-desk tickets.
  virtual std::string GetCachedEventsLog() const { return {}; }
  // Adds lines to that text, such as the rewards that the player has claimed.
  virtual void RequestAppendToBackendLogFile(const std::string& /*text*/) {}
  virtual void SetUsername(const std::string& /*username*/, const UsernameAnswer& onComplete = {}) {
    onComplete(false, {}, {});
  }

 protected:
  // The transport. It responds with the "data" object, or with null when the request failed or is not authorised.
  virtual void Post(const BackendQuery& /*query*/, const Engine::Action<Engine::JsonValue>& onResponse) {
    onResponse(Engine::JsonValue());
  }

 private:
  // `onResult` gets the value under the query's key, or null.
  void Send(BackendQuery query, std::function<void(const Engine::JsonValue&)> onResult);
  static bool ReadResult(const Engine::JsonValue& result, const Engine::ValueType& type, void* record);
};
