#include "engine/storage/RecordStore.h"

#include "engine/base/Log.h"
#include "engine/objects/Routine.h"

namespace Engine {

RecordStore::RecordStore(std::filesystem::path file, std::filesystem::path key)
    : _file(std::move(file), std::move(key)), _thread([this] { Work(); }) {}

RecordStore::~RecordStore() {
  {
    const std::lock_guard lock(_mutex);
    _isStopping = _wantsBackup = true;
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
    for (auto& [record, members] : records) {
      StoredRecord& waiting = _waiting.Records[record];
      waiting.swap(members);
      waiting.merge(members);  // keeps the older members that this save does not overwrite
    }
    if (done) _waiting.Callbacks.push_back(std::move(done));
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
  _wrote.wait(lock, [this, all = _saved] { return _written >= all; });
}

void RecordStore::Work() {
  std::unique_lock lock(_mutex);
  while (true) {
    _wake.wait(lock, [this] { return _isStopping || _wantsBackup || _written < _saved; });
    const std::uint64_t saved = _saved;
    const bool isIdle = _written == saved;
    if (isIdle && !std::exchange(_wantsBackup, false)) return;
    Change change = std::exchange(_waiting, {});
    lock.unlock();
    if (isIdle)
      Backup();
    else
      Write(std::move(change));
    lock.lock();
    _written = saved;
    _wrote.notify_all();
  }
}

void RecordStore::Write(Change change) {
  const std::lock_guard lock(_fileMutex);
  bool isSafe = false;
  try {
    _hasChanged |= _file.Write(change.Records);
    _file.Sync();
    isSafe = true;
  } catch (const std::exception& error) {
    std::string names;
    for (const auto& [record, members] : change.Records) names += (names.empty() ? "" : ", ") + record;
    Log::Error("Cannot save {}: {}", names, error.what());
  }
  for (Action<bool>& done : change.Callbacks) PostToMain([done = std::move(done), isSafe] { done(isSafe); });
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
