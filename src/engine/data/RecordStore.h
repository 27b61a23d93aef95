#pragma once
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/base/Action.h"
#include "engine/data/RecordStoreFile.h"

namespace Engine {

// Keeps records of JSON texts, encrypted under a key of its own that lies in the key file. Saving only hands the texts
// to a thread. Opening and loading throw when the disk fails: who took that for an empty store would save over a full
// one.
class RecordStore {
 public:
  RecordStore(std::filesystem::path file, std::filesystem::path key);
  ~RecordStore();  // what was saved is written first

  // Changes the named members together, after all that was saved before; the record's other members stay.
  // `done` hears on the main thread whether they are on the disk for good.
  void Save(std::string record, StoredRecord members, Action<bool> done = {});
  // The same for records that belong together: a crash finds all of them changed, or none.
  void SaveTogether(StoredRecords records, Action<bool> done = {});
  // Sees every save made before it and waits for them.
  StoredRecord Load(const std::string& record);
  std::set<std::string> Names();
  // Waits until all is on the disk: on pause, on loss of focus and on quit.
  void Flush();
  // Another process or store has written to the same file since the last call.
  bool HasOtherWriter();

 private:
  // All that was saved while the disk was busy, as one: a slow disk makes it newer, never longer.
  struct Change {
    StoredRecords Records;
    std::vector<Action<bool>> Answers;
  };

  void Work();
  void Write(Change change);
  void Copy();
  void WaitForSaves();

  RecordStoreFile _file;
  std::mutex _fileMutex;
  bool _hasChanged = false;  // since the last copy

  std::mutex _mutex;  // guards what follows
  std::condition_variable _wake, _wrote;
  Change _waiting;
  std::uint64_t _saved = 0, _written = 0;
  bool _wantsCopy = false, _ends = false;
  std::thread _thread;
};

}  // namespace Engine
