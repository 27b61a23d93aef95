#pragma once
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/backend/BackendSession.h"
#include "sdk/backend/EconomyLedger.h"
#include "sdk/backend/PendingSave.h"
#include "sdk/core/save/SaveManager.h"

// The saved ledgers of all games of this device. A game has one for all servers, so each server hears of every change
// in the end.
struct EconomySave {
  static inline std::map<std::string, EconomyLedger> Ledgers;  // by SaveManager::Player
  static EconomyLedger& Present() { return Ledgers[SaveManager::Player()]; }
  BOOST_DESCRIBE_CLASS(EconomySave, (), (Ledgers), (), ())
};

// Tells the backend of every economy change, and the game of those that were made elsewhere. Each change is saved with
// a number before it is sent, and is sent until the backend has counted it. Every answer has all balances.
class EconomySync : public Engine::Tracked {
 public:
  EconomySync(BackendServiceManager& backend, BackendSession& session);

  void Record(EconomyEvent event);
  // Fetches the player's data as soon as possible. `done` receives whether this attempt succeeded.
  void Fetch(const Engine::Action<bool>& done);
  bool HasUnsentChanges() const;
  bool IsClaimGranted(const std::string& claim) const;
  int Level();  // of the present game; 0 while it is not loaded
  // Null before the first answer.
  const BackendServiceManager::UserData* UserData() const;

 private:
  struct Answer;

  static std::string Player();  // the id of the account; empty before the sign-up
  EconomyLedger& Ledger();
  void Save();
  void Continue();
  void OnSignedUp();
  void Send(const std::vector<EconomyEvent>& events, bool isFetch);
  bool Take(const Answer& answer, bool isFetch);
  BackendServiceManager::UserData Owned();
  void EndAttempt(bool isSuccess);

  BackendServiceManager& _backend;
  BackendSession& _session;
  const std::string _place;  // part of the name of this device
  PendingSave _save;
  bool _isBusy = false, _hasChanges = true, _isFetchWanted = false;
  bool _isRefused = false;                    // the backend has answered, but not accepted the changes
  BackendServiceManager::UserData _userData;  // the last answer and the changes that it does not include
  std::string _fetchedPlayer;                 // whose data this is
  std::string _informedPlayer;                // The backend knows what other servers have counted for him.
  Engine::Event<bool> _waitingForFetch;
  double _nextAttempt = 0;
  RetryPause _pause;
};
