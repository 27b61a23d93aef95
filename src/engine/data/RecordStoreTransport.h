#pragma once
#include "engine/base/Event.h"
#include "engine/data/RecordStore.h"

namespace Engine {

// Carries one player's records to a place that the player's other devices reach too. Every answer comes on the main
// thread, after the call that asked for it.
class RecordTransport : public Tracked {
 public:
  virtual void Load(Action<bool, StoredRecords> done) = 0;
  // Changes the named members of the record there.
  virtual void Store(std::string record, StoredRecord members, Action<bool> done) = 0;

  Event<> ChangedElsewhere;
};

// The place is a file: for tests, and for several games on one machine.
class LocalRecordTransport : public RecordTransport {
 public:
  LocalRecordTransport(std::filesystem::path file, std::filesystem::path key);

  void Load(Action<bool, StoredRecords> done) override;
  void Store(std::string record, StoredRecord members, Action<bool> done) override;

 private:
  void Look();

  RecordStore _store;
  double _nextLook = 0;
};

}  // namespace Engine
