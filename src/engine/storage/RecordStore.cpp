/*
 * Merges saves in memory and lets one background thread write them to the file. Each save raises
 * _saved, and the thread sets _written to the number it has dealt with, so comparing the two shows
 * what is pending. _mutex guards this state and _fileMutex the file; no method holds both, so a
 * save never waits for the disk.
 */
#include "engine/storage/RecordStore.h"

#include "engine/base/Log.h"
#include "engine/objects/Routine.h"

namespace Engine {

namespace {
// A burst of saves is copied once. Until then only one file has them.
constexpr std::chrono::seconds DelayOfBackup(1), DelayOfRetry(5);
}  // namespace

RecordStore::RecordStore(std::filesystem::path file, std::filesystem::path key)
    : _file(std::move(file), std::move(key)), _thread([this] { Work(); }) {}

RecordStore::~RecordStore() {
  {
    const std::lock_guard lock(_mutex);
    _isStopping = _wantsBackup = true;
    // Makes _written smaller than _saved, so the thread writes the failed batch once more before
    // its last backup.
    if (_hasFailed) ++_saved;  // the last attempt
  }
  _wake.notify_one();
  _thread.join();
}

void RecordStore::Change::Add(Change newer) {
  for (auto& [record, members] : newer.Records) {
    StoredRecord& known = Records[record];
    // With {a:1, b:2} known and {a:5} newer, the swap leaves {a:5} and the merge adds only b:2.
    known.swap(members);
    known.merge(members);  // keeps the older members that the newer record does not have
  }
  for (Action<>& done : newer.Callbacks) Callbacks.push_back(std::move(done));
}

void RecordStore::Save(std::string record, StoredRecord members, Action<> done) {
  StoredRecords records;
  records.emplace(std::move(record), std::move(members));
  SaveTogether(std::move(records), std::move(done));
}

void RecordStore::SaveTogether(StoredRecords records, Action<> done) {
  {
    const std::lock_guard lock(_mutex);
    _waiting.Add({std::move(records), {std::move(done)}});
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
    _wantsBackup = true;
  }
  _wake.notify_one();
}

bool RecordStore::HasOtherWriter() {
  const std::unique_lock lock(_fileMutex, std::try_to_lock);
  return lock && _file.HasOtherWriter();
}

void RecordStore::WaitForSaves() {
  std::unique_lock lock(_mutex);
  // The target is fixed on entry, so later saves do not prolong the wait. Failed writes raise
  // _written too and end it.
  _wrote.wait(lock, [this, all = _saved] { return _written >= all; });
}

void RecordStore::Work() {
  std::unique_lock lock(_mutex);
  while (true) {
    const auto hasWork = [this] { return _isStopping || _wantsBackup || _written < _saved; };
    if (_hasFailed) {
      if (!_wake.wait_for(lock, DelayOfRetry, hasWork)) ++_saved;
    } else if (_hasChanged) {
      if (!_wake.wait_for(lock, DelayOfBackup, hasWork)) _wantsBackup = true;
    } else {
      _wake.wait(lock, hasWork);
    }
    const std::uint64_t saved = _saved;
    const bool isIdle = _written == saved;
    // Pending saves go first, as _wantsBackup is cleared only when idle. Idle without a wanted
    // backup happens only when stopping.
    if (isIdle && !std::exchange(_wantsBackup, false)) return;
    Change change = isIdle ? Change() : std::exchange(_waiting, {});
    lock.unlock();
    if (isIdle)
      Backup();
    else
      Write(change);
    lock.lock();
    if (!isIdle && _hasFailed) {
      // The failed batch is older, so the waiting one is added to it and its values win.
      change.Add(std::move(_waiting));
      _waiting = std::move(change);
    }
    // Not _saved, which may have grown during the write.
    _written = saved;
    _wrote.notify_all();
  }
}

void RecordStore::Write(Change& change) {
  const std::lock_guard lock(_fileMutex);
  try {
    // If Sync throws, the mark for the backup stays, and the retry syncs again even if Write finds
    // nothing to change.
    _hasChanged |= _file.Write(change.Records);
    _file.Sync();
    _hasFailed = false;
    // Only the main thread keeps them: a destructor of what they have captured may save.
    for (Action<>& done : std::exchange(change.Callbacks, {})) PostToMain(std::move(done));
  } catch (const std::exception& error) {
    // Only the first failure in a row is logged.
    if (_hasFailed.exchange(true)) return;
    std::string names;
    for (const auto& [record, members] : change.Records) names += (names.empty() ? "" : ", ") + record;
    Log::Error("Cannot save {}: {}", names, error.what());
  }
}

void RecordStore::Backup() {
  const std::lock_guard lock(_fileMutex);
  if (!std::exchange(_hasChanged, false)) return;
  try {
    _file.Backup();
  } catch (const std::exception& error) {
    Log::Error("Cannot back up the saves: {}", error.what());
  }
}

}  // namespace Engine
