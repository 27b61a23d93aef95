#include "engine/data/RecordStorePlayer.h"

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/objects/Routine.h"

namespace Engine {

namespace {
const std::string UnsentRecord = "(unsent)";  // record name -> "true" or "false"

// An identity may hold characters that no file name can.
std::string FileNameOf(const std::string& player) { return ToHex(Sha256(player)).substr(0, 32) + ".db"; }
}  // namespace

PlayerRecordStore::PlayerRecordStore(const std::filesystem::path& folder, std::filesystem::path key,
                                     const std::string& player, std::unique_ptr<RecordTransport> transport)
    : _file(folder / FileNameOf(player), std::move(key)), _transport(std::move(transport)) {
  if (!_transport) return;
  _transport->ChangedElsewhere.Add(this, [this] { ChangedElsewhere.Raise(); });
  for (const auto& [record, isUnsent] : _file.Load(UnsentRecord)) {
    if (isUnsent != "true") continue;
    Load(record);
    _unsent[record];
  }
}

StoredRecord PlayerRecordStore::Load(const std::string& record) { return _known[record] = _file.Load(record); }

void PlayerRecordStore::Save(const std::string& record, StoredRecord members, Action<bool> done) {
  const bool isToSend = _transport && Learn(record, members);
  if (isToSend) Keep(record);  // first, or a crash in between would leave the change here for good
  _file.Save(record, std::move(members), std::move(done));
  if (isToSend) SendAll();
}

void PlayerRecordStore::Keep(const std::string& record) {
  const auto [place, isNew] = _unsent.try_emplace(record);
  place->second.HasChangedSince = true;
  if (isNew) _file.Save(UnsentRecord, {{record, "true"}});
}

void PlayerRecordStore::SendAll() {
  for (auto& [record, unsent] : _unsent)
    if (!unsent.IsUnderWay) Send(record, unsent);
}

void PlayerRecordStore::Send(const std::string& record, Unsent& unsent) {
  unsent = {.IsUnderWay = true};
  _transport->Store(record, _known[record], {this, [this, record](bool isThere) { Answered(record, isThere); }});
}

void PlayerRecordStore::Answered(const std::string& record, bool isThere) {
  Unsent& unsent = _unsent[record];
  unsent.IsUnderWay = false;
  if (!isThere) return;  // the next change tries again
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
                      if (isRead) SendAll();
                      done(isDifferent);
                    }});
}

bool PlayerRecordStore::TakeOver(const StoredRecords& elsewhere) {
  for (const std::string& record : _file.Names())
    if (record != UnsentRecord) Load(record);
  StoredRecords onlyHere = _known;
  bool isDifferent = false;
  for (const auto& [record, members] : elsewhere) {
    onlyHere.erase(record);
    if (_unsent.contains(record)) continue;
    isDifferent |= Learn(record, members);
    _file.Save(record, members);
  }
  for (const auto& [record, members] : onlyHere) Keep(record);
  return isDifferent;
}

// Whether it is news.
bool PlayerRecordStore::Learn(const std::string& record, const StoredRecord& members) {
  StoredRecord& known = _known[record];
  const StoredRecord before = known;
  for (const auto& [member, text] : members) known[member] = text;
  return known != before;
}

}  // namespace Engine
