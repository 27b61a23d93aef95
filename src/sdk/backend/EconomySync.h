#pragma once
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/backend/BackendSession.h"
#include "sdk/backend/EconomyLedger.h"

// The saved ledgers of all players of this device.
struct EconomySave {
  static inline std::map<std::string, EconomyLedger> Ledgers;  // by server and user id
  BOOST_DESCRIBE_CLASS(EconomySave, (), (Ledgers), (), ())
};

// Keeps the player's balances in the game and on the backend equal. Each change is saved with a number before it is
// sent, and is sent until the backend has accepted it. Only one request is under way at a time, so it is always known
// which changes an answer includes.
class EconomySync : public Engine::Tracked {
 public:
  EconomySync(BackendServiceManager& backend, BackendSession& session);

  void Record(EconomyEvent event, bool isUrgent);
  // Fetches the player's data as soon as possible. `done` receives whether this attempt succeeded.
  void Fetch(const Engine::Action<bool>& done);
  bool HasUnsentChanges() const;
  // Null before the first answer.
  const BackendServiceManager::UserData* UserData() const;

 private:
  std::string Player() const;
  EconomyLedger* Ledger();
  void Save();
  bool IsSaved();
  void Continue();
  void OnSignedUp();
  void OnRestoring();
  void Send(const std::vector<EconomyEvent>& events);
  void SendFetch();
  void OnFetched(const BackendServiceManager::UserData& userData);
  void EndAttempt(bool isSuccess);

  BackendServiceManager& _backend;
  BackendSession& _session;
  const std::string _place;  // part of the name of this device
  int _saves = 0;
  bool _isSaved = true;  // all changes are on the disk
  std::int64_t _saveFrame = 0;
  bool _isBusy = false, _hasUrgentChange = true, _isFetchWanted = false;
  bool _isRefused = false;     // the backend has answered, but not accepted the changes
  bool _mayBeCounted = true;   // the answer to an earlier request with them is unknown, perhaps from before the start
  std::string _fetchedPlayer;  // whose data was fetched since the start
  Engine::Event<bool> _waitingForFetch;
  double _nextAttempt = 0;
  RetryPause _pause;
};
