#include "engine/storage/RecordStorePlayer.h"

#include <algorithm>

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/objects/Routine.h"

namespace Engine {

namespace {
const std::string UnsentRecord = "(unsent)";  // record name -> "true" or "false"
const std::string DeviceRecord = "(device)";

// The player id is hashed because it may contain characters that are invalid in file names.
std::string FileNameOf(const std::string& player) { return ToHex(Sha256(player)).substr(0, 32) + ".db"; }
}  // namespace

PlayerRecordStore::PlayerRecordStore(const std::filesystem::path& folder, std::filesystem::path key,
                                     const std::string& player, std::unique_ptr<RecordTransport> transport)
    : _file(folder / FileNameOf(player), std::move(key)), _transport(std::move(transport)) {
  const StoredRecord device = _file.Load(DeviceRecord);
  if (!device.contains("player")) _file.Save(DeviceRecord, {{"player", player}});
  if (!_transport) return;
  _transport->ChangedElsewhere.Add(this, &PlayerRecordStore::CheckRemote);
  _hasSynced = device.contains("hasJoined");
  for (const std::string& record : _file.Names())
    if (record != UnsentRecord && record != DeviceRecord) Load(record);
  for (const auto& [record, isUnsent] : _file.Load(UnsentRecord))
    if (isUnsent == "true") _unsent[record];
  CheckRemote();
}

std::string PlayerRecordStore::FindLastPlayer(const std::filesystem::path& folder, const std::filesystem::path& key) {
  std::multimap<std::filesystem::file_time_type, std::filesystem::path, std::greater<>> files;
  if (exists(folder))
    for (const auto& entry : std::filesystem::directory_iterator(folder))
      if (entry.path().extension() == ".db") files.emplace(entry.last_write_time(), entry.path());
  for (const auto& [time, file] : files)
    if (const std::string player = RecordStoreFile(file, key).Read(DeviceRecord)["player"]; !player.empty())
      return player;
  return {};
}

StoredRecord PlayerRecordStore::Load(const std::string& record) {
  StoredRecord members = _file.Load(record);
  if (_transport && !members.empty()) _known[record] = members;
  return members;
}

void PlayerRecordStore::Save(const std::string& record, StoredRecord members, Action<> done) {
  SaveTogether({{record, std::move(members)}}, std::move(done));
}

void PlayerRecordStore::SaveTogether(StoredRecords records, Action<> done) {
  StoredRecord marks;  // saved atomically with the change, or after a crash it would never be sent
  bool isToSend = false;
  for (const auto& [record, members] : records) {
    if (!_transport || !UpdateKnown(record, members)) continue;
    isToSend = true;
    if (MarkUnsent(record)) marks[record] = "true";
  }
  if (!marks.empty()) records[UnsentRecord] = std::move(marks);
  _file.SaveTogether(std::move(records), std::move(done));
  if (isToSend) _hasSynced ? SendAll() : CheckRemote();
}

// Marks a record as unsent. Returns true if it was not marked before.
bool PlayerRecordStore::MarkUnsent(const std::string& record) {
  const auto [place, isNew] = _unsent.try_emplace(record);
  place->second.HasChangedSince = true;
  return isNew;
}

void PlayerRecordStore::CheckRemote() {
  if (std::exchange(_isCheckingRemote, true)) return;
  _transport->Load({this, [this](bool isRead, const StoredRecords& remote) {
                      _isCheckingRemote = false;
                      if (!isRead) return;
                      if (HasRemoteChanges(remote))
                        ChangedElsewhere.Raise();
                      else
                        MergeRemote(remote);
                    }});
}

bool PlayerRecordStore::HasRemoteChanges(const StoredRecords& remote) {
  return std::any_of(remote.begin(), remote.end(), [this](const auto& there) {
    const StoredRecord& here = _known[there.first];
    return !LocalWins(there.first) &&
           !std::includes(here.begin(), here.end(), there.second.begin(), there.second.end());
  });
}

void PlayerRecordStore::SendAll() {
  for (auto& [record, unsent] : _unsent)
    if (!unsent.IsSending) Send(record, unsent);
}

void PlayerRecordStore::Send(const std::string& record, Unsent& unsent) {
  unsent = {.IsSending = true};
  _transport->Store(record, _known[record], {this, [this, record](bool isStored) { OnSent(record, isStored); }});
}

void PlayerRecordStore::OnSent(const std::string& record, bool isStored) {
  Unsent& unsent = _unsent[record];
  unsent.IsSending = false;
  if (!isStored) return;  // retried with the next change
  if (!unsent.HasChangedSince) {
    _unsent.erase(record);
    _file.Save(UnsentRecord, {{record, "false"}});
  }
  SendAll();
}

void PlayerRecordStore::Restore(Action<bool> done) {
  if (!_transport) {
    PostToMain([done] { done(false); });
    return;
  }
  _transport->Load({this, [this, done](bool isRead, const StoredRecords& remote) {
                      const bool isDifferent = isRead && MergeRemote(remote);
                      done(isDifferent);
                    }});
}

// Merges local and remote records in both directions. Returns whether any local record changed.
bool PlayerRecordStore::MergeRemote(const StoredRecords& remote) {
  StoredRecords changes;
  bool isDifferent = false;
  for (const auto& [record, members] : remote) {
    if (LocalWins(record)) continue;
    if (_unsent.erase(record)) changes[UnsentRecord][record] = "false";
    if (!UpdateKnown(record, members)) continue;
    isDifferent = true;
    changes[record] = members;
  }
  for (const auto& [record, members] : _known)
    if (!remote.contains(record) && MarkUnsent(record)) changes[UnsentRecord][record] = "true";
  if (!std::exchange(_hasSynced, true)) changes[DeviceRecord]["hasJoined"] = "true";
  _file.SaveTogether(std::move(changes));
  SendAll();
  return isDifferent;
}

// Updates the known state of a record. Returns whether it changed.
bool PlayerRecordStore::UpdateKnown(const std::string& record, const StoredRecord& members) {
  StoredRecord& known = _known[record];
  const StoredRecord before = known;
  for (const auto& [member, text] : members) known[member] = text;
  return known != before;
}

}  // namespace Engine
