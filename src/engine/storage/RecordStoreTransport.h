#pragma once
#include <functional>

#include "engine/base/Event.h"
#include "engine/storage/RecordStore.h"

namespace Engine {

// An interface to the remote storage that a player's devices share. Every callback runs on the main thread, after the
// call that requested it has returned.
class RecordTransport : public Tracked {
 public:
  // Called when the records can be sent, which may be much later. Without any records nothing is sent.
  using Collect = std::function<StoredRecords()>;

  virtual void Load(Action<bool, StoredRecords> done) = 0;
  // Changes the given members of the remote records. While there is no connection it tries again. `done` gets false if
  // another device has changed something since the last load; load again then, because nothing was stored.
  virtual void Store(Collect collect, Action<bool> done) = 0;

  Event<> ChangedElsewhere;
  virtual bool MayHaveChanged() const { return false; }  // it is about to find out whether another device has
};

// A transport whose remote storage is a local file, for tests and for several games on one machine.
class LocalRecordTransport : public RecordTransport {
 public:
  LocalRecordTransport(std::filesystem::path file, std::filesystem::path key);

  void Load(Action<bool, StoredRecords> done) override;
  void Store(Collect collect, Action<bool> done) override;

 private:
  void Poll();

  RecordStore _store;
  double _nextPoll = 0;
};

}  // namespace Engine
