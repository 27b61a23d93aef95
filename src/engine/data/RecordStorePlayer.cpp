/*
 * Merges a player's records between a local file and, when there is one, a transport. A save goes
 * to the file first and then out record by record, while `_unsent` and its saved marks track what
 * still has to go. Until the first TakeOver marks the device as joined, nothing is sent: a changed
 * save only starts a Look, which either raises ChangedElsewhere or ends in TakeOver, and that
 * sends what has waited.
 */
#include "engine/data/RecordStorePlayer.h"

#include <algorithm>

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/objects/Routine.h"

namespace Engine {

namespace {
const std::string UnsentRecord = "(unsent)";  // record name -> "true" or "false"
const std::string DeviceRecord = "(device)";

// An identity may hold characters that no file name can.
std::string FileNameOf(const std::string& player) { return ToHex(Sha256(player)).substr(0, 32) + ".db"; }
}  // namespace

PlayerRecordStore::PlayerRecordStore(const std::filesystem::path& folder, std::filesystem::path key,
                                     const std::string& player, std::unique_ptr<RecordTransport> transport)
    : _file(folder / FileNameOf(player), std::move(key)), _transport(std::move(transport)) {
  if (!_transport) return;
  _transport->ChangedElsewhere.Add(this, [this] { ChangedElsewhere.Raise(); });
  // Has to be known before Look, because Wins depends on it.
  _hasJoined = _file.Load(DeviceRecord).contains("hasJoined");
  // Loaded for the side effect: Load fills `_known`, which later saves are compared with and Send
  // reads from. The two bookkeeping records stay out, or TakeOver would queue them for sending.
  for (const std::string& record : _file.Names())
    if (record != UnsentRecord && record != DeviceRecord) Load(record);
  for (const auto& [record, isUnsent] : _file.Load(UnsentRecord))
    if (isUnsent == "true") _unsent[record];
  Look();
}

StoredRecord PlayerRecordStore::Load(const std::string& record) {
  StoredRecord members = _file.Load(record);
  // An empty result is not remembered, or TakeOver would queue a record that does not exist.
  if (_transport && !members.empty()) _known[record] = members;
  return members;
}

void PlayerRecordStore::Save(const std::string& record, StoredRecord members, Action<bool> done) {
  SaveTogether({{record, std::move(members)}}, std::move(done));
}

void PlayerRecordStore::SaveTogether(StoredRecords records, Action<bool> done) {
  StoredRecord marks;  // written with the change, or a crash in between would leave it here for good
  bool isToSend = false;
  for (const auto& [record, members] : records) {
    // A save that changes no known member is still written to the file, but not sent.
    if (!_transport || !Learn(record, members)) continue;
    isToSend = true;
    // Keep is true only for the first waiting change, so further saves of that record write no
    // mark again.
    if (Keep(record)) marks[record] = "true";
  }
  if (!marks.empty()) records[UnsentRecord] = std::move(marks);
  _file.SaveTogether(std::move(records), std::move(done));
  if (isToSend) _hasJoined ? SendAll() : Look();
}

// Whether it was not waiting to be sent before.
bool PlayerRecordStore::Keep(const std::string& record) {
  const auto [place, isNew] = _unsent.try_emplace(record);
  // Set for an entry that exists already too: a change made while the record is under way makes
  // Answered send it once more.
  place->second.HasChangedSince = true;
  return isNew;
}

void PlayerRecordStore::Look() {
  // One look at a time; a failed one leaves the device unjoined if it was, and the next changed
  // save looks again.
  if (std::exchange(_isLooking, true)) return;
  _transport->Load({this, [this](bool isRead, const StoredRecords& elsewhere) {
                      _isLooking = false;
                      if (!isRead) return;
                      if (HasNews(elsewhere))
                        ChangedElsewhere.Raise();
                      else
                        TakeOver(elsewhere);
                    }});
}

bool PlayerRecordStore::HasNews(const StoredRecords& elsewhere) {
  return std::any_of(elsewhere.begin(), elsewhere.end(), [this](const auto& there) {
    const StoredRecord& here = _known[there.first];
    // Compares names together with texts: with {a:1, b:2} here, {a:1} there is no news, but {a:3}
    // is.
    return !Wins(there.first) && !std::includes(here.begin(), here.end(), there.second.begin(), there.second.end());
  });
}

void PlayerRecordStore::SendAll() {
  for (auto& [record, unsent] : _unsent)
    if (!unsent.IsUnderWay) Send(record, unsent);
}

void PlayerRecordStore::Send(const std::string& record, Unsent& unsent) {
  // Clears HasChangedSince before the record is handed over, so that it tells only of changes
  // after this point.
  unsent = {.IsUnderWay = true};
  _transport->Store(record, _known[record], {this, [this, record](bool isThere) { Answered(record, isThere); }});
}

void PlayerRecordStore::Answered(const std::string& record, bool isThere) {
  Unsent& unsent = _unsent[record];
  unsent.IsUnderWay = false;
  if (!isThere) return;  // the next change tries again
  // A record that changed under way keeps its entry and its "true" mark, and SendAll sends its
  // newer members. SendAll also retries records whose last attempt failed.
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
  _transport->Load({this, [this, done](bool isRead, const StoredRecords& elsewhere) {
                      const bool isDifferent = isRead && TakeOver(elsewhere);
                      done(isDifferent);
                    }});
}

// Both sides learn what they lack. Tells whether any record is different here now.
bool PlayerRecordStore::TakeOver(const StoredRecords& elsewhere) {
  StoredRecords changes;
  bool isDifferent = false;
  for (const auto& [record, members] : elsewhere) {
    if (Wins(record)) continue;
    // An unsent entry gets this far only before the join; the waiting change then gives way to
    // what is elsewhere.
    if (_unsent.erase(record)) changes[UnsentRecord][record] = "false";
    if (!Learn(record, members)) continue;
    isDifferent = true;
    changes[record] = members;
  }
  for (const auto& [record, members] : _known)
    if (!elsewhere.contains(record) && Keep(record)) changes[UnsentRecord][record] = "true";
  // Set after the loop above, because Wins reads it: any earlier, the unsent changes of a new
  // device would already win.
  if (!std::exchange(_hasJoined, true)) changes[DeviceRecord]["hasJoined"] = "true";
  _file.SaveTogether(std::move(changes));
  SendAll();
  return isDifferent;
}

// Whether it is news.
bool PlayerRecordStore::Learn(const std::string& record, const StoredRecord& members) {
  StoredRecord& known = _known[record];
  const StoredRecord before = known;
  // Merges instead of replacing: {b:3} learned over {a:1, b:2} gives {a:1, b:3} and is news, while
  // {a:1} is not.
  for (const auto& [member, text] : members) known[member] = text;
  return known != before;
}

}  // namespace Engine
