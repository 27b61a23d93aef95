#pragma once
#include "engine/frame/Loop.h"
#include "sdk/backend/BackendLog.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/backend/EconomySync.h"
#include "sdk/backend/LiveSubscriptions.h"

// The client of a real backend: GraphQL over HTTPS, and live messages over a WebSocket. Without a server it notes the
// economy changes for the next one.
class NetworkBackend : public BackendServiceManager, public Engine::Service {
 public:
  explicit NetworkBackend(Engine::Loop& loop);
  ~NetworkBackend() override;
  // Syncs the saves through the backend if there is one that keeps them. Call it before the saves are loaded.
  static void PrepareSaves();
  // Plays another game of this device: the given one or any. See BackendAccounts.
  void ReturnToGame(const std::string& id = {});
  int LevelOfLeftGame() const override;
  void ReturnToLeftGame() override { ReturnToGame(LeftGame()); }

  int Subscribe(BackendSubscription subscription) override { return _live.Add(std::move(subscription)); }
  void Unsubscribe(int id) override { _live.Remove(id); }

  const UserData* UserDataDictionary() const override { return _economy.UserData(); }
  bool HasUnsentChanges() const override { return _economy.HasUnsentChanges(); }
  bool IsClaimGranted(const std::string& claimId) const override { return _economy.IsClaimGranted(claimId); }
  std::string Region() const override { return _session.Server().region; }
  std::string ServerName() const override { return Region(); }
  void GetUserDataRequestWithAllKeys(const Engine::Action<bool>& onComplete = {}) override {
    _economy.Fetch(onComplete);
  }
  void SyncData(const std::string& reward, const std::string& consumeType, const std::string& source, int value,
                int count, bool syncImmediately, const std::string& claimId = {}) override;
  void RequestAppendToBackendLogFile(const std::string& text) override { BackendLog::Append(text); }
  std::string GetCachedEventsLog() const override;
  void RequestIAPInfoUpdate(const std::string& placements) override;
  void Ping(int timeoutInMilliseconds, const Engine::Action<bool>& onComplete) override;
  void SetUsername(const std::string& username, const UsernameAnswer& onComplete = {}) override;
  bool IsUsernameKnown(const std::string& username) const override;

 protected:
  void SwitchAccount(const BackendAccount& account, const Engine::Action<bool>& done) override;
  void Post(const BackendQuery& query, const Engine::Action<BackendResponse>& onResponse) override;

 private:
  // The furthest of those that the player has left for another one; empty if there is none.
  static std::string LeftGame();
  // `presentLevel` is 0 when the player returns to a game that was played here before.
  void Switch(const std::string& game, int presentLevel, const Engine::Action<>& done);

  BackendSession _session;
  LiveSubscriptions _live;
  EconomySync _economy;
  bool _isReached = false;
};
