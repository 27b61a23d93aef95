#include "engine/storage/RecordStorePlayer.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/objects/Routine.h"

namespace Engine {

namespace {
const std::string UnsentRecord = "(unsent)";  // record name -> its unsent members, one a line
constexpr const char *NoMembers = "false", *AllMembers = "true";
const std::string DeviceRecord = "(device)";

std::set<std::string> NamesOf(const StoredRecord& members) {
  std::set<std::string> names;
  for (const auto& [name, text] : members) names.insert(name);
  return names;
}
}  // namespace

PlayerRecordStore::PlayerRecordStore(RecordStore& device, const std::string& player,
                                     std::unique_ptr<RecordTransport> transport)
    : _device(device), _prefix(NameInDevice(player, {})), _transport(std::move(transport)) {
  if (!_transport) return;
  _transport->ChangedElsewhere.Add(this, &PlayerRecordStore::CheckRemote);
  _hasSynced = Load(DeviceRecord).contains("hasJoined");
  const StoredRecord marks = Load(UnsentRecord);
  _known.clear();  // these two are not synced
  for (const std::string& name : _device.Names()) {
    const std::string record = name.starts_with(_prefix) ? name.substr(_prefix.size()) : DeviceRecord;
    if (record != DeviceRecord && record != UnsentRecord) Load(record);
  }
  for (const auto& [record, mark] : marks) {
    if (mark == NoMembers) continue;
    std::set<std::string>& waiting = _unsent[record].Waiting;
    if (mark == AllMembers)
      waiting = NamesOf(_known[record]);
    else
      for (const std::string_view member : Split(mark, '\n')) waiting.emplace(member);
  }
  CheckRemote();
}

std::string PlayerRecordStore::NameInDevice(const std::string& player, const std::string& record) {
  return ToHex(Sha256(player)).substr(0, 32) + '/' + record;
}

StoredRecord PlayerRecordStore::Load(const std::string& record) {
  StoredRecord members = _device.Load(_prefix + record);
  if (_transport && !members.empty()) _known[record] = members;
  return members;
}

void PlayerRecordStore::Save(const std::string& record, StoredRecord members, Action<> done) {
  SaveTogether({{record, std::move(members)}}, std::move(done));
}

void PlayerRecordStore::SaveTogether(StoredRecords records, Action<> done, StoredRecords ofDevice) {
  StoredRecord marks;  // saved atomically with the change, or after a crash it would never be sent
  bool isToSend = false;
  for (const auto& [record, members] : records) {
    const std::set<std::string> changed = _transport ? UpdateKnown(record, members) : std::set<std::string>();
    if (changed.empty()) continue;
    isToSend = true;
    if (MarkUnsent(record, changed)) marks[record] = _unsent[record].ToMark();
  }
  if (!marks.empty()) records[UnsentRecord] = std::move(marks);
  Write(std::move(records), std::move(done), std::move(ofDevice));
  if (isToSend) _hasSynced ? SendAll() : CheckRemote();
}

void PlayerRecordStore::Write(StoredRecords records, Action<> done, StoredRecords ofDevice) {
  for (auto& [record, members] : records) ofDevice[_prefix + record] = std::move(members);
  _device.SaveTogether(std::move(ofDevice), std::move(done));
}

std::string PlayerRecordStore::Unsent::ToMark() const {
  std::string mark;
  for (const std::set<std::string>* members : {&Waiting, &Sending})
    for (const std::string& member : *members) mark += (mark.empty() ? "" : "\n") + member;
  return mark.empty() ? NoMembers : mark;
}

// Returns whether the record's mark has changed.
bool PlayerRecordStore::MarkUnsent(const std::string& record, const std::set<std::string>& members) {
  Unsent& unsent = _unsent[record];
  const std::string before = unsent.ToMark();
  unsent.Waiting.insert(members.begin(), members.end());
  return unsent.ToMark() != before;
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

// Returns the remote members that differ and do not lose against an unsent local change.
StoredRecord PlayerRecordStore::FindRemoteChanges(const std::string& record, const StoredRecord& remote) const {
  const auto known = _known.find(record);
  const auto unsent = _unsent.find(record);
  StoredRecord changes;
  for (const auto& [member, text] : remote) {
    if (_hasSynced && unsent != _unsent.end() && unsent->second.Contains(member)) continue;
    const bool isKnown = known != _known.end() && known->second.contains(member);
    if (!isKnown || known->second.at(member) != text) changes[member] = text;
  }
  return changes;
}

bool PlayerRecordStore::HasRemoteChanges(const StoredRecords& remote) const {
  return std::any_of(remote.begin(), remote.end(),
                     [this](const auto& each) { return !FindRemoteChanges(each.first, each.second).empty(); });
}

void PlayerRecordStore::SendAll() {
  for (auto& [record, unsent] : _unsent)
    if (unsent.Sending.empty() && !unsent.Waiting.empty()) Send(record, unsent);
}

void PlayerRecordStore::Send(const std::string& record, Unsent& unsent) {
  unsent.Sending = std::exchange(unsent.Waiting, {});
  StoredRecord members;
  for (const std::string& member : unsent.Sending) members[member] = _known[record][member];
  _transport->Store(record, std::move(members), {this, [this, record](bool isStored) { OnSent(record, isStored); }});
}

void PlayerRecordStore::OnSent(const std::string& record, bool isStored) {
  Unsent& unsent = _unsent[record];
  const std::set<std::string> sent = std::exchange(unsent.Sending, {});
  if (!isStored) {  // retried with the next change
    unsent.Waiting.insert(sent.begin(), sent.end());
    return;
  }
  Write({{UnsentRecord, {{record, unsent.ToMark()}}}});
  if (unsent.Waiting.empty()) _unsent.erase(record);
  SendAll();
}

void PlayerRecordStore::Restore(Action<bool> done, std::function<bool()> isWelcome) {
  if (!_transport) {
    PostToMain([done] { done(false); });
    return;
  }
  _isCheckingRemote = true;
  _transport->Load({this, [=, this](bool isRead, const StoredRecords& remote) {
                      _isCheckingRemote = false;
                      done(isRead && isWelcome() && MergeRemote(remote));
                    }});
}

// Merges local and remote records in both directions. Returns whether any local record changed.
bool PlayerRecordStore::MergeRemote(const StoredRecords& remote) {
  StoredRecords changes;
  bool isDifferent = false;
  for (const auto& [record, members] : remote) {
    if (!_hasSynced && _unsent.erase(record)) changes[UnsentRecord][record] = NoMembers;
    StoredRecord different = FindRemoteChanges(record, members);
    if (different.empty()) continue;
    isDifferent = true;
    UpdateKnown(record, different);
    changes[record] = std::move(different);
  }
  for (const auto& [record, members] : _known)
    if (!remote.contains(record) && MarkUnsent(record, NamesOf(members)))
      changes[UnsentRecord][record] = _unsent[record].ToMark();
  if (!std::exchange(_hasSynced, true)) changes[DeviceRecord]["hasJoined"] = "true";
  Write(std::move(changes));
  SendAll();
  return isDifferent;
}

// Updates the known state of a record. Returns the members that have changed.
std::set<std::string> PlayerRecordStore::UpdateKnown(const std::string& record, const StoredRecord& members) {
  StoredRecord& known = _known[record];
  std::set<std::string> changed;
  for (const auto& [member, text] : members) {
    const auto [place, isNew] = known.try_emplace(member, text);
    if (isNew || std::exchange(place->second, text) != text) changed.insert(member);
  }
  return changed;
}

}  // namespace Engine
