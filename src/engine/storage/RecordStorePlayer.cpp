/*
 * Keeps one player's records in the device's store and in step with a remote copy. _known mirrors
 * the local records and _remote the remote ones; what either side lacks is found by merging both
 * and subtracting that side. A save is written to the device first, then sent, or it starts a
 * remote load if sending is not possible yet. Loaded news with real members waits for Restore, and
 * nothing is sent until a first merge has set _hasSynced.
 */
#include "engine/storage/RecordStorePlayer.h"

#include <algorithm>
#include <iterator>

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/objects/Routine.h"

namespace Engine {

namespace {

const std::string DeviceRecord = "(device)";  // not synced

// Whether there are more than annotations.
bool HasMembers(const StoredRecords& records) {
  for (const auto& [record, members] : records)
    for (const auto& [member, text] : members)
      if (!member.starts_with('(')) return true;
  return false;
}

// The members of `merged` that `copy` lacks or has with another text.
StoredRecord FindDifferences(const StoredRecord& merged, const StoredRecord& copy) {
  StoredRecord differences;
  // Compares pairs of name and text in the sorted order of the maps. With {a: 1, b: 2} merged and
  // {a: 1, b: 3} as the copy, {b: 2} remains. A member that only the copy has is not reported.
  std::ranges::set_difference(merged, copy, std::inserter(differences, differences.end()));
  return differences;
}

const StoredRecord& FindRecord(const StoredRecords& records, const std::string& name) {
  // Static, so that the returned reference stays valid.
  static const StoredRecord none;
  const auto found = records.find(name);
  return found == records.end() ? none : found->second;
}

}  // namespace

PlayerRecordStore::PlayerRecordStore(RecordStore& device, const std::string& player, RecordMerger merger,
                                     std::unique_ptr<RecordTransport> transport, const Owners& apart)
    : _device(device), _player(player), _apart(apart), _merger(std::move(merger)), _transport(std::move(transport)) {
  _hasSynced = Load(DeviceRecord).contains("hasJoined");
  if (!IsShared()) return;
  // Names in the device's store carry a hash of their owner before the slash. Rebuilding the full
  // name and comparing it skips the records of other owners.
  for (const std::string& name : _device.Names())
    if (const std::string record = name.substr(name.find('/') + 1); name == PlaceOf(record)) Load(record);
  // Loading the join mark above can have put the device's own record here, from where it would be
  // sent.
  std::erase_if(_known, [](const auto& record) { return record.first.starts_with('('); });
  if (_transport) _transport->ChangedElsewhere.Add(this, &PlayerRecordStore::CheckRemote);
  CheckRemote();
}

std::string PlayerRecordStore::NameInDevice(const std::string& player, const std::string& record) {
  return ToHex(Sha256(player)).substr(0, 32) + '/' + record;
}

std::string PlayerRecordStore::PlaceOf(const std::string& record) const {
  const auto apart = _apart.find(record);
  return NameInDevice(apart == _apart.end() ? _player : apart->second, record);
}

StoredRecord PlayerRecordStore::Load(const std::string& record) {
  StoredRecord members = _device.Load(PlaceOf(record));
  if (IsShared() && !members.empty()) _known[record] = members;
  return members;
}

void PlayerRecordStore::Save(const std::string& record, StoredRecord members, Action<> done) {
  SaveTogether({{record, std::move(members)}}, std::move(done));
}

void PlayerRecordStore::SaveTogether(StoredRecords records, Action<> done, StoredRecords ofDevice) {
  bool isChanged = false;
  for (auto& [record, members] : records) {
    if (!IsShared()) break;
    StoredRecord& known = _known[record];
    // With {gold: 5, level: 2} known, saving {gold: 7, level: 2} leaves {gold: 7}. If nothing is
    // shared, the loop ends at once and whole records are written.
    members = FindDifferences(members, known);
    if (members.empty()) continue;
    isChanged = true;
    // Before the first sync, what is known remotely is always newer.
    if (_hasSynced) _merger.Annotate(record, known, members);
    // Must follow Annotate, which gets the old texts.
    for (const auto& [member, text] : members) known[member] = text;
  }
  Write(std::move(records), std::move(done), std::move(ofDevice));
  if (!isChanged) return;
  // Sending merges with *_remote, so that must be loaded. Otherwise the answer to CheckRemote does
  // the sending.
  if (_hasSynced && _remote)
    Send();
  else
    CheckRemote();
}

void PlayerRecordStore::Write(StoredRecords records, Action<> done, StoredRecords ofDevice) {
  for (auto& [record, members] : records)
    if (!members.empty()) ofDevice[PlaceOf(record)] = std::move(members);
  _device.SaveTogether(std::move(ofDevice), std::move(done));
}

void PlayerRecordStore::CheckRemote() {
  if (!_transport || std::exchange(_isCheckingRemote, true)) return;
  _transport->Load({this, [this](bool isRead, StoredRecords remote) {
                      _isCheckingRemote = false;
                      if (!isRead) return;
                      _remote = std::move(remote);
                      // News made up of annotations alone is taken over without an event. Even
                      // without news TakeNews matters, because it marks the first sync as done,
                      // which Send requires.
                      _hasNews = HasMembers(FindNews());
                      _hasNews ? ChangedElsewhere.Raise() : void(TakeNews());
                      Send();
                    }});
}

StoredRecord PlayerRecordStore::Merge(const std::string& record) const {
  return _merger.Merge(record, FindRecord(_known, record), FindRecord(*_remote, record));
}

// What the remote records change on this device.
StoredRecords PlayerRecordStore::FindNews() const {
  StoredRecords news;
  for (const auto& [record, members] : *_remote)
    if (StoredRecord changes = FindDifferences(Merge(record), FindRecord(_known, record)); !changes.empty())
      news[record] = std::move(changes);
  return news;
}

// What this device changes in the remote records. It does not wait until the game has taken over the news.
StoredRecords PlayerRecordStore::FindUnsent() const {
  constexpr std::size_t longestText = 100 << 10;  // one that is blown up must not keep the others back
  StoredRecords unsent;
  for (const auto& [record, members] : _known) {
    StoredRecord changes = FindDifferences(Merge(record), FindRecord(*_remote, record));
    std::erase_if(changes, [](const auto& member) { return member.second.size() > longestText; });
    if (!changes.empty()) unsent[record] = std::move(changes);
  }
  return unsent;
}

void PlayerRecordStore::Send() {
  if (!_hasSynced || std::exchange(_isSending, true)) return;
  // Shared by both callbacks: the records may be collected late, and the answer must apply exactly
  // those to _remote.
  const auto sent = std::make_shared<StoredRecords>();
  const auto onStored = [this, sent](bool isStored) {
    _isSending = false;
    if (!isStored) return CheckRemote();
    for (const auto& [record, members] : *sent)
      for (const auto& [member, text] : members) (*_remote)[record][member] = text;
    // Calls made meanwhile were turned away by _isSending. Another round picks up their changes,
    // and the rounds end when one has nothing to send.
    if (!sent->empty()) Send();
  };
  _transport->Store([this, sent] { return *sent = FindUnsent(); }, {this, onStored});
}

void PlayerRecordStore::Restore(Action<bool> done, std::function<bool()> isWelcome) {
  if (!_transport) {
    PostToMain([done] { done(false); });
    return;
  }
  _isCheckingRemote = true;
  _transport->Load({this, [=, this](bool isRead, StoredRecords remote) {
                      _isCheckingRemote = false;
                      if (isRead) _remote = std::move(remote);
                      // If the news is refused, _remote is still the new one but _known stays as
                      // it was, so a later Restore finds the news again.
                      const bool isTaken = isRead && isWelcome();
                      const bool isDifferent = isTaken && TakeNews();
                      if (isRead) Send();
                      done(isDifferent);
                    }});
}

// Returns whether any local record changed.
bool PlayerRecordStore::TakeNews() {
  _hasNews = false;
  StoredRecords news = FindNews();
  const bool isDifferent = !news.empty();
  for (const auto& [record, members] : news)
    for (const auto& [member, text] : members) _known[record][member] = text;
  // The mark is written together with the news, and the constructor looks for it at the next
  // start.
  if (!std::exchange(_hasSynced, true)) news[DeviceRecord]["hasJoined"] = "true";
  // SaveTogether would find no difference here, since _known already holds the news.
  Write(std::move(news));
  return isDifferent;
}

}  // namespace Engine
