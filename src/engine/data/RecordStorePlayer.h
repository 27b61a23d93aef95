#pragma once
#include "engine/data/RecordStoreTransport.h"

namespace Engine {

// The records that follow a player to other devices: a file on this one, and a transport when there is one. Without it
// the file is all there is. What could not be sent yet is remembered, also over a restart, and sent later.
class PlayerRecordStore : public Tracked {
 public:
  PlayerRecordStore(const std::filesystem::path& folder, std::filesystem::path key, const std::string& player,
                    std::unique_ptr<RecordTransport> transport = nullptr);

  // `done` hears whether the change is safe on this device.
  void Save(const std::string& record, StoredRecord members, Action<bool> done = {});
  void SaveTogether(StoredRecords records, Action<bool> done = {});
  StoredRecord Load(const std::string& record);
  void Flush() { _file.Flush(); }

  Event<> ChangedElsewhere;  // also soon after opening, for what was changed while this device was off
  // Brings what was changed elsewhere into the file; changes of this device that are still to be sent win over it,
  // unless it is new here and has never seen what the player has elsewhere.
  // `done` hears whether any record is different now.
  void Restore(Action<bool> done);

 private:
  struct Unsent {
    bool IsUnderWay = false, HasChangedSince = false;
  };

  bool Learn(const std::string& record, const StoredRecord& members);
  bool Keep(const std::string& record);
  void Look();
  bool Wins(const std::string& record) const { return _hasJoined && _unsent.contains(record); }
  bool HasNews(const StoredRecords& elsewhere);
  void SendAll();
  void Send(const std::string& record, Unsent& unsent);
  void Answered(const std::string& record, bool isThere);
  bool TakeOver(const StoredRecords& elsewhere);

  RecordStore _file;
  std::unique_ptr<RecordTransport> _transport;
  StoredRecords _known;  // as this device last loaded or saved them
  std::map<std::string, Unsent> _unsent;
  bool _hasJoined = false;  // until then nothing is sent: a new game would replace the player's real one
  bool _isLooking = false;
};

}  // namespace Engine
