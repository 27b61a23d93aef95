#pragma once
#include <set>

#include "engine/storage/RecordStoreTransport.h"

namespace Engine {

// The store of records that are synced between a player's devices: a local file plus an optional transport. Changes
// that could not be sent yet are remembered across restarts and sent later.
class PlayerRecordStore : public Tracked {
 public:
  PlayerRecordStore(const std::filesystem::path& folder, std::filesystem::path key, const std::string& player,
                    std::unique_ptr<RecordTransport> transport = nullptr);

  // Returns the player whose store in the folder was changed last, or nothing.
  static std::string FindLastPlayer(const std::filesystem::path& folder, const std::filesystem::path& key);

  // `done` is called when the change is safely stored on this device.
  void Save(const std::string& record, StoredRecord members, Action<> done = {});
  void SaveTogether(StoredRecords records, Action<> done = {});
  bool HasFailed() const { return _file.HasFailed(); }
  StoredRecord Load(const std::string& record);
  void WaitForSaves() { _file.WaitForSaves(); }
  void Flush() { _file.Flush(); }

  Event<> ChangedElsewhere;  // also raised soon after opening, for changes made while this device was off
  Event<> Restoring;         // raised before remote records replace local ones
  bool IsCheckingRemote() const { return _isCheckingRemote; }
  // Merges the remote records into the local file. Members with unsent local changes win, unless this device has never
  // synced before. `done` is called with whether any local record changed.
  void Restore(Action<bool> done);

 private:
  // The members of a record that were changed on this device and not stored remotely yet.
  struct Unsent {
    std::set<std::string> Waiting, Sending;
    bool Contains(const std::string& member) const { return Waiting.contains(member) || Sending.contains(member); }
    std::string ToMark() const;
  };

  std::set<std::string> UpdateKnown(const std::string& record, const StoredRecord& members);
  bool MarkUnsent(const std::string& record, const std::set<std::string>& members);
  void CheckRemote();
  StoredRecord FindRemoteChanges(const std::string& record, const StoredRecord& remote) const;
  bool HasRemoteChanges(const StoredRecords& remote) const;
  void SendAll();
  void Send(const std::string& record, Unsent& unsent);
  void OnSent(const std::string& record, bool isStored);
  bool MergeRemote(const StoredRecords& remote);

  RecordStore _file;
  std::unique_ptr<RecordTransport> _transport;
  StoredRecords _known;  // the records as this device last loaded or saved them
  std::map<std::string, Unsent> _unsent;
  bool _hasSynced = false;  // nothing is sent before the first sync, or a new game would overwrite the real one
  bool _isCheckingRemote = false;
};

}  // namespace Engine
