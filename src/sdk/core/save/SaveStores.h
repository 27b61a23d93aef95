#pragma once
#include <set>

#include "engine/frame/Loop.h"
#include "engine/storage/RecordStorePlayer.h"
#include "sdk/core/save/SaveClasses.h"

// Holds the store of this device and the player's records in it, and writes each field to the right place. All changes
// of a frame are one transaction. Nothing is written while the store is closed.
class SaveStores : public Engine::Service {
 public:
  explicit SaveStores(Engine::Loop& loop);

  void Open();  // Throws if the saves exist but cannot be opened. Then the store stays closed.
  const std::string& Player() const { return _id; }
  const std::string& Server() const { return _server; }
  void ChoosePlayer(const std::string& id);  // for the next call of Open
  void EnterServer(const std::string& address);
  void Import(const SaveClassRecord& record, const Engine::JsonValue& fields);
  void Restore(const Engine::Action<bool>& done, const std::function<bool()>& isWelcome);

  void SaveLater(std::type_index type, const Engine::Action<>& done);
  void SaveWaiting();
  // False if the store is closed.
  bool SaveFields(const SaveClassRecord& record, const std::vector<std::string>& names);
  void SaveText(const SaveClassRecord& record, std::string_view name, std::string text);  // a field's value as JSON
  void SaveAll();
  void WaitForSaves();  // returns when everything that was written so far is on the disk or has failed
  bool IsOpen() const { return _player != nullptr; }
  void CheckElsewhere() {
    if (_player) _player->CheckRemote();
  }
  bool IsCheckingElsewhere() const { return _player && _player->IsCheckingRemote(); }
  bool MayHaveNews() const { return _player && _player->MayHaveNews(); }
  bool HasFailed() const { return _player && _device->HasFailed(); }
  void Flush();  // likewise, and it starts a backup

  // Between these two, SaveWaiting writes nothing. See SaveTransaction.
  void BeginTransaction() { ++_openTransactions; }
  void EndTransaction();

 private:
  struct Changes {
    Engine::StoredRecords Local, Synced;
    void Set(const SaveClassRecord& record, const Engine::RecordMember& field, std::string text);
    void Take(const SaveClassRecord& record, const Engine::RecordMember& field);
  };

  void Close();
  void SaveChanges();  // of all classes
  void ImportPlayerFiles();
  void FindPlayer();
  void OpenPlayer();
  void Load(const SaveClassRecord& record);
  bool LoadChanges(const SaveClassRecord& record);  // of another device; returns whether they matter to the game
  void Write(Changes changes, Engine::Event<> callbacks = {});
  void WarnOfFailure();

  std::string _id, _server;  // of the present player, and the server whose records are loaded; empty before the first
  std::unique_ptr<Engine::RecordStore> _device;
  std::unique_ptr<Engine::PlayerRecordStore> _player;  // part of the device's store
  std::set<std::type_index> _waiting;
  int _openTransactions = 0;
  Engine::Event<> _callbacks;  // the callbacks of the waiting saves
  bool _hasWarned = false;
};
