#pragma once
#include "engine/storage/RecordStoreTransport.h"
#include "sdk/backend/RetryPause.h"

// Syncs the player's saves between devices through the backend, which numbers every change of them (its revision).
class CloudRecords : public Engine::RecordTransport {
 public:
  CloudRecords();

  void Load(Engine::Action<bool, Engine::StoredRecords> done) override;
  void Store(Collect collect, Engine::Action<bool> done) override;
  bool MayHaveChanged() const override;

 private:
  struct CloudSave;

  void Poll();
  void SendStored();
  void EndStore(bool isStored);
  void CheckForChanges();
  void Know(std::int64_t revision);
  // Requests the records that are newer than a revision.
  void Request(std::int64_t since, const Engine::Action<bool, CloudSave>& done);

  std::int64_t _revision = 0;  // this device knows everything up to it
  Collect _collect;            // empty unless a call of Store waits
  Engine::Action<bool> _onStored;
  // Nothing is stored while records are loaded: they would arrive without it, as if another device had taken it back.
  int _loads = 0;
  bool _isStoring = false, _hasFailed = false, _isChecking = false;
  bool _isUsed = false;  // by the player, since the last check
  double _nextStore = 0, _nextCheck = 0;
  RetryPause _pause;
};
