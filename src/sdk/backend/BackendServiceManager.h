#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/device/DeviceState.h"
#include "sdk/backend/BackendQuery.h"

struct BackendAccount;
struct ConnectToFacebook;
struct FeedFacebookFriends;
struct LeaderboardFriendsData;

// The client of the game's backend. This base class is a game without a server: every call ends as it does offline.
// NetworkBackend talks to a real one.
class BackendServiceManager {
 public:
  using UsernameAnswer = Engine::Action<bool, std::vector<std::string>, std::string>;  // success, errorTypes, userData
  using UserData = std::map<std::string, std::string>;
  using Variables = Engine::JsonValue::Members;  // {{"action", "info"}, {"level", 12}}

  virtual ~BackendServiceManager() = default;

  // Sends a GraphQL query and reads the JSON text under `jsonKey` as the described record T. `onComplete` is called
  // once, in a later frame. After a failure, a time-out or a cancellation it gets false and a default T.
  template <class T>
  void SendQueryForJson(const std::string& jsonKey, const std::string& query, const Engine::Action<bool, T>& onComplete,
                        const Variables& variables, const QueryOptions& options = {}) {
    Send(
        {options, jsonKey, query, variables},
        [jsonKey](const BackendResponse& response) {
          auto record = std::make_shared<T>();
          return ReadResult(response, jsonKey, Engine::ValueTypeOf<T>(), record.get()) ? record : nullptr;
        },
        [onComplete](const void* record) {
          onComplete(record != nullptr, record ? *static_cast<const T*>(record) : T{});
        });
  }

  // Sends a GraphQL query with the variable "action" and reads the whole data object as the described record T, whose
  // members are the query's result fields. After a failure `onComplete` gets false and no record.
  template <class T>
  void SendAction(const std::string& actionQuery, const std::string& actionId,
                  const Engine::Action<bool, std::optional<T>>& onComplete, const Variables& extraParameters,
                  const QueryOptions& options = {}) {
    Variables variables{{"action", actionId}};
    variables.insert(variables.end(), extraParameters.begin(), extraParameters.end());
    Send(
        {options, {}, actionQuery, variables},
        [](const BackendResponse& response) {
          auto record = std::make_shared<std::optional<T>>(T{});
          return ReadData(response, Engine::ValueTypeOf<T>(), &**record) ? record : nullptr;
        },
        [onComplete](const void* record) {
          onComplete(record != nullptr, record ? *static_cast<const std::optional<T>*>(record) : std::nullopt);
        });
  }

  // Sends a GraphQL query whose result is a plain object, not a JSON text. The response also has the error types.
  void SendQuery(const std::string& query, const Variables& variables, int timeout,
                 const Engine::Action<BackendResponse>& onComplete);

  // Opens a live subscription and returns its id.
  virtual int Subscribe(BackendSubscription /*subscription*/) { return 1; }
  virtual void Unsubscribe(int /*id*/) {}

  virtual const UserData* UserDataDictionary() const { return nullptr; }  // null before the first fetch
  virtual bool HasUnsentChanges() const { return false; }                 // of the player's economy
  // Whether one of the player's devices has granted a claim, as far as the last fetch tells.
  virtual bool IsClaimGranted(const std::string& /*claimId*/) const { return false; }
  virtual std::string Region() const { return {}; }  // for example "us-east-1"
  virtual std::string ServerName() const { return {}; }
  Engine::Event<std::vector<std::string>> OnUserDataUpdated;  // the keys that have changed
  Engine::Event<UserData&> OnBalancesNeeded;                  // each listener adds what the player owns now, by key
  virtual void GetUserDataRequestWithAllKeys(const Engine::Action<bool>& onComplete = {}) { onComplete(false); }
  // Reports whether the backend answers in time. Without a configured host it reports whether the device has a network.
  virtual void Ping(int /*timeoutInMilliseconds*/, const Engine::Action<bool>& onComplete) {
    onComplete(Engine::DeviceState::Current().network != Engine::Reachability::None);
  }
  // Records one economy change for the backend. `source` is the action that caused it. The changes of one claim count
  // only for the first of the player's devices that reports it.
  virtual void SyncData(const std::string& /*reward*/, const std::string& /*consumeType*/,
                        const std::string& /*source*/, int /*value*/, int /*count*/, bool /*syncImmediately*/,
                        const std::string& /*claimId*/ = {}) {}
  // Appends lines to the log of economy changes, such as a claimed reward.
  virtual void RequestAppendToBackendLogFile(const std::string& /*text*/) {}
  // Asks for fresh catalogue entries of the comma-separated placements. They arrive as a catalogue update.
  virtual void RequestIAPInfoUpdate(const std::string& /*placements*/) {}
  // The cached economy changes as text, for help-desk tickets.
  virtual std::string GetCachedEventsLog() const { return {}; }
  virtual void SetUsername(const std::string& /*username*/, const UsernameAnswer& onComplete = {}) {
    onComplete(false, {}, {});
  }
  // To the backend, which may have lost the player or not heard of a new name.
  virtual bool IsUsernameKnown(const std::string& /*username*/) const { return true; }

  // Links a social account to the player. If it already belongs to another player, the answer names him and his level,
  // and nothing changes. With his id as `agreedOwner` the game switches to that player.
  void ConnectFacebook(const std::string& token, const std::vector<std::string>& friendIds,
                       const Engine::Action<bool, ConnectToFacebook>& callback,
                       const std::optional<Engine::Cancellation>& cancellation = {},
                       const std::string& agreedOwner = {});
  // False after the sign-up, also to a backend that had lost the player.
  static bool IsSocialAccountLinked();
  // The level of the game that was played on this device before it switched to another player. 0: there is none.
  virtual int LevelOfLeftGame() const { return 0; }
  virtual void ReturnToLeftGame() {}
  void FeedFacebookFriends(const std::string& token, const std::vector<std::string>& friendIds,
                           const Engine::Action<bool, ::FeedFacebookFriends>& callback,
                           const std::optional<Engine::Cancellation>& cancellation = {});
  void GetFriendsLeaderboardData(const Engine::Action<bool, LeaderboardFriendsData>& callback,
                                 const std::optional<Engine::Cancellation>& cancellation = {});

 protected:
  // `done` receives whether the backend lets the player in as this account. Otherwise nothing changes.
  virtual void SwitchAccount(const BackendAccount& /*account*/, const Engine::Action<bool>& done) { done(true); }
  // The transport. It responds once, unless the query's Cancellation is set before.
  virtual void Post(const BackendQuery& /*query*/, const Engine::Action<BackendResponse>& onResponse) {
    onResponse(BackendResponse::Failure(BackendResponse::ConnectionError));
  }

 private:
  // `read` makes the result for `done`, and may run on another thread. `done` is called once, in a later frame or when
  // the game quits.
  using Read = std::function<std::shared_ptr<const void>(const BackendResponse&)>;
  void Send(BackendQuery query, Read read, std::function<void(const void*)> done);
  // Read the JSON text under a key, or the whole data object. They return false after a failure.
  static bool ReadResult(const BackendResponse& response, const std::string& jsonKey, const Engine::ValueType& type,
                         void* record);
  static bool ReadData(const BackendResponse& response, const Engine::ValueType& type, void* record);
};
