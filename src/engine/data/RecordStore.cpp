/*
 * Saves are queued under _mutex and written by one background thread, which touches the file under
 * _fileMutex. The two mutexes are not held together, so saving does not wait for the disk. The
 * counters _saved and _written let Load, Names and Flush wait until earlier saves have been
 * handled.
 */
#include "engine/data/RecordStore.h"

#include "engine/base/Log.h"
#include "engine/objects/Routine.h"

namespace Engine {

// The thread is the last member of the class, so the mutexes, flags and counters exist before Work
// uses them.
RecordStore::RecordStore(std::filesystem::path file, std::filesystem::path key)
    : _file(std::move(file), std::move(key)), _thread([this] { Work(); }) {}

RecordStore::~RecordStore() {
  {
    const std::lock_guard lock(_mutex);
    // Asking for a copy as well gives the thread its last rounds: it writes what waits, then
    // copies, then returns.
    _ends = _wantsCopy = true;
  }
  _wake.notify_one();
  _thread.join();
}

void RecordStore::Save(std::string record, StoredRecord members, Action<bool> done) {
  StoredRecords records;
  records.emplace(std::move(record), std::move(members));
  SaveTogether(std::move(records), std::move(done));
}

void RecordStore::SaveTogether(StoredRecords records, Action<bool> done) {
  {
    const std::lock_guard lock(_mutex);
    _waiting.push_back({std::move(records), std::move(done), false});
    ++_saved;
  }
  _wake.notify_one();
}

StoredRecord RecordStore::Load(const std::string& record) {
  WaitForSaves();
  const std::lock_guard lock(_fileMutex);
  return _file.Read(record);
}

std::set<std::string> RecordStore::Names() {
  WaitForSaves();
  const std::lock_guard lock(_fileMutex);
  return _file.Names();
}

void RecordStore::Flush() {
  WaitForSaves();
  {
    const std::lock_guard lock(_mutex);
    _wantsCopy = true;
  }
  _wake.notify_one();
}

bool RecordStore::HasOtherWriter() {
  // Does not wait: while the thread is using the file the answer is false, and a later call can
  // find the other writer.
  const std::unique_lock lock(_fileMutex, std::try_to_lock);
  return lock && _file.HasOtherWriter();
}

void RecordStore::WaitForSaves() {
  std::unique_lock lock(_mutex);
  // The target is fixed at the call, so saves made meanwhile do not prolong the wait.
  _wrote.wait(lock, [this, all = _saved] { return _written >= all; });
}

void RecordStore::Work() {
  std::unique_lock lock(_mutex);
  while (true) {
    _wake.wait(lock, [this] { return _ends || _wantsCopy || !_waiting.empty(); });
    std::vector<Change> changes = std::exchange(_waiting, {});
    // Waiting saves go first and leave _wantsCopy set for the next round. With neither left, only
    // _ends can have ended the wait.
    if (changes.empty() && !std::exchange(_wantsCopy, false)) return;
    lock.unlock();
    if (changes.empty())
      Copy();
    else
      Write(changes);
    lock.lock();
    // Failed saves count too, or WaitForSaves would hang after an error.
    _written += changes.size();
    _wrote.notify_all();
  }
}

// One transaction for each change, and one wait for the disk for all of them.
void RecordStore::Write(std::vector<Change>& changes) {
  const std::lock_guard lock(_fileMutex);
  bool isOnDisk = false;
  for (Change& change : changes) {
    try {
      _hasChanged |= _file.Write(change.Records);
      change.IsWritten = true;
    } catch (const std::exception& error) {
      for (const auto& [record, members] : change.Records) Log::Error("Cannot save {}: {}", record, error.what());
    }
  }
  try {
    _file.Sync();
    // Without a successful Sync every answer is false, even for changes that Write accepted.
    isOnDisk = true;
  } catch (const std::exception& error) {
    Log::Error("Cannot save: {}", error.what());
  }
  for (Change& change : changes)
    if (change.Done)
      PostToMain([done = std::move(change.Done), isSafe = isOnDisk && change.IsWritten] { done(isSafe); });
}

void RecordStore::Copy() {
  const std::lock_guard lock(_fileMutex);
  if (!std::exchange(_hasChanged, false)) return;
  try {
    _file.Backup();
  } catch (const std::exception& error) {
    Log::Error("Cannot copy the saves: {}", error.what());
  }
}

}  // namespace Engine
