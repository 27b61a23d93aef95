#pragma once
#include <functional>
#include <set>

#include "engine/storage/RecordStoreTransport.h"

namespace Engine {

// The records of one player, which are synced between the player's devices by an optional transport. They are part of
// the device's store. Changes that could not be sent yet are remembered across restarts and sent later.
class PlayerRecordStore : public Tracked {
 public:
  PlayerRecordStore(RecordStore& device, const std::string& player,
                    std::unique_ptr<RecordTransport> transport = nullptr);

  // The name that a record of the player has in the device's store.
  static std::string NameInDevice(const std::string& player, const std::string& record);

  // `done` is called when the change is safely stored on this device. Records of the device can be changed in the same
  // transaction.
  void Save(const std::string& record, StoredRecord members, Action<> done = {});
  void SaveTogether(StoredRecords records, Action<> done = {}, StoredRecords ofDevice = {});
  StoredRecord Load(const std::string& record);

  Event<> ChangedElsewhere;  // also raised soon after opening, for changes made while this device was off
  bool IsCheckingRemote() const { return _isCheckingRemote; }
  // Merges the remote records into the local ones. Members with unsent local changes win, unless this device has never
  // synced before. `done` is called with whether any local record changed. When the remote records have arrived,
  // `isWelcome` can still refuse them.
  void Restore(
      Action<bool> done, std::function<bool()> isWelcome = [] { return true; });

 private:
  // The members of a record that were changed on this device and not stored remotely yet.
  struct Unsent {
    std::set<std::string> Waiting, Sending;
    bool Contains(const std::string& member) const { return Waiting.contains(member) || Sending.contains(member); }
    std::string ToMark() const;
  };

  void Write(StoredRecords records, Action<> done = {}, StoredRecords ofDevice = {});
  std::set<std::string> UpdateKnown(const std::string& record, const StoredRecord& members);
  bool MarkUnsent(const std::string& record, const std::set<std::string>& members);
  void CheckRemote();
  StoredRecord FindRemoteChanges(const std::string& record, const StoredRecord& remote) const;
  bool HasRemoteChanges(const StoredRecords& remote) const;
  void SendAll();
  void Send(const std::string& record, Unsent& unsent);
  void OnSent(const std::string& record, bool isStored);
  bool MergeRemote(const StoredRecords& remote);

  RecordStore& _device;
  const std::string _prefix;
  std::unique_ptr<RecordTransport> _transport;
  StoredRecords _known;  // the records as this device last loaded or saved them
  std::map<std::string, Unsent> _unsent;
  bool _hasSynced = false;  // nothing is sent before the first sync, or a new game would overwrite the real one
  bool _isCheckingRemote = false;
};

}  // namespace Engine
