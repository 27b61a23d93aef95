#pragma once
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/base/Action.h"
#include "engine/storage/RecordStoreFile.h"

namespace Engine {

// An encrypted store of records, whose key is in a separate key file. Saves are written by a background thread. Opening
// and loading throw on a disk error, because a caller that mistook it for an empty store would overwrite the real data.
class RecordStore {
 public:
  RecordStore(std::filesystem::path file, std::filesystem::path key);
  ~RecordStore();  // writes all pending saves first

  // Changes the given members atomically, after all earlier saves, and keeps the record's other members. `done` is
  // called on the main thread when the change is safely on disk. A failed save is repeated, alone every few seconds or
  // together with the next one.
  void Save(std::string record, StoredRecord members, Action<> done = {});
  // Saves several records atomically: after a crash either all of them are changed or none.
  void SaveTogether(StoredRecords records, Action<> done = {});
  bool HasFailed() const { return _hasFailed; }  // The last save has failed and waits to be repeated.
  // Waits for all earlier saves, so the result includes them, except for failed ones.
  StoredRecord Load(const std::string& record);
  std::set<std::string> Names();
  void WaitForSaves();  // until they are on disk or have failed
  // Waits for the saves and then starts the backup at once, which otherwise follows a second after the last save. Call
  // it on pause, on loss of focus and on quit.
  void Flush();
  // Another process or store has written to the same file since the last call.
  bool HasOtherWriter();

 private:
  // The saves that arrived while the disk was busy, merged into one, so that a slow disk cannot build up a queue.
  struct Change {
    StoredRecords Records;
    std::vector<Action<>> Callbacks;

    void Add(Change newer);
  };

  void Work();
  void Write(Change& change);
  void Backup();

  RecordStoreFile _file;
  std::mutex _fileMutex;
  bool _hasChanged = false;  // since the last backup; used only by the thread
  std::atomic<bool> _hasFailed = false;

  std::mutex _mutex;  // guards the members below
  std::condition_variable _wake, _wrote;
  Change _waiting;
  std::uint64_t _saved = 0, _written = 0;
  bool _wantsBackup = false, _isStopping = false;
  std::thread _thread;
};

}  // namespace Engine
