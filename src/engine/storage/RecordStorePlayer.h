#pragma once
#include <functional>
#include <optional>

#include "engine/storage/RecordStoreTransport.h"

namespace Engine {

// Decides what becomes of a record that two devices of a player have changed apart.
struct RecordMerger {
  // Merges two copies of a record. The result must not depend on their order, and merging it with one of them again
  // must change nothing. Members that it leaves out belong to this device.
  std::function<StoredRecord(const std::string& record, const StoredRecord& mine, const StoredRecord& theirs)> Merge;
  // Called before a change by the player is saved. It can add members that Merge needs, with names in parentheses.
  std::function<void(const std::string& record, const StoredRecord& before, StoredRecord& change)> Annotate;
};

// The records of one player, which are synced between the player's devices by an optional transport. They are part of
// the device's store. What is sent has always been merged with the newest remote records.
class PlayerRecordStore : public Tracked {
 public:
  using Owners = std::map<std::string, std::string>;  // by record

  // The records in `apart` belong to somebody else than the player in the device's store.
  PlayerRecordStore(RecordStore& device, const std::string& player, RecordMerger merger = {},
                    std::unique_ptr<RecordTransport> transport = nullptr, const Owners& apart = {});

  // The name that a record of the player has in the device's store.
  static std::string NameInDevice(const std::string& player, const std::string& record);

  // `done` is called when the change is safely stored on this device. Records of the device can be changed in the same
  // transaction.
  void Save(const std::string& record, StoredRecord members, Action<> done = {});
  void SaveTogether(StoredRecords records, Action<> done = {}, StoredRecords ofDevice = {});
  StoredRecord Load(const std::string& record);

  Event<> ChangedElsewhere;  // also raised soon after opening, for changes made while this device was off
  void CheckRemote();
  bool IsCheckingRemote() const { return _isCheckingRemote; }
  // Whether there are changes that Restore has yet to merge, or may be.
  bool MayHaveNews() const { return _hasNews || _isCheckingRemote || (_transport && _transport->MayHaveChanged()); }
  // Merges the remote records into the local ones. `done` is called with whether any local record changed. When the
  // remote records have arrived, `isWelcome` can still refuse them.
  void Restore(
      Action<bool> done, std::function<bool()> isWelcome = [] { return true; });

 private:
  std::string PlaceOf(const std::string& record) const;
  bool IsShared() const { return _transport || _hasSynced; }
  void Write(StoredRecords records, Action<> done = {}, StoredRecords ofDevice = {});
  StoredRecord Merge(const std::string& record) const;
  StoredRecords FindNews() const;
  StoredRecords FindUnsent() const;
  bool TakeNews();
  void Send();

  RecordStore& _device;
  const std::string _player;
  const Owners _apart;
  const RecordMerger _merger;
  std::unique_ptr<RecordTransport> _transport;
  StoredRecords _known;                  // the records as this device last loaded or saved them
  std::optional<StoredRecords> _remote;  // the remote ones; empty until they were loaded
  bool _hasSynced = false;  // nothing is sent before the first sync, or a new game would overwrite the real one
  bool _isCheckingRemote = false, _hasNews = false, _isSending = false;
};

}  // namespace Engine
