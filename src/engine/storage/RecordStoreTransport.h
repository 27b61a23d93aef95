#pragma once
#include "engine/base/Event.h"
#include "engine/storage/RecordStore.h"

namespace Engine {

// An interface to the remote storage that a player's devices share. Every callback runs on the main thread, after the
// call that requested it has returned.
class RecordTransport : public Tracked {
 public:
  virtual void Load(Action<bool, StoredRecords> done) = 0;
  // Changes the given members of the remote record.
  virtual void Store(std::string record, StoredRecord members, Action<bool> done) = 0;

  Event<> ChangedElsewhere;
};

// A transport whose remote storage is a local file, for tests and for several games on one machine.
class LocalRecordTransport : public RecordTransport {
 public:
  LocalRecordTransport(std::filesystem::path file, std::filesystem::path key);

  void Load(Action<bool, StoredRecords> done) override;
  void Store(std::string record, StoredRecord members, Action<bool> done) override;

 private:
  void Poll();

  RecordStore _store;
  double _nextPoll = 0;
};

}  // namespace Engine
