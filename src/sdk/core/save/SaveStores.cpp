/*
 * Moves the fields of the save classes between memory and two sets of records, the device's own
 * and the player's, which share one store. Opening finds the player's id and server, lays the
 * player's records over the device store and then fills the classes. After that, classes that ask
 * for saving gather in a waiting set, which the end of a frame turns into one write unless a
 * transaction is open. What other devices have reached comes in through Restore, which reads back
 * just the synced fields that differ.
 */
#include "sdk/core/save/SaveStores.h"

#include "engine/data/Json.h"
#include "engine/objects/BesideFrames.h"
#include "engine/storage/Files.h"
#include "sdk/core/save/SaveAlerts.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveMerger.h"
#include "sdk/core/save/SavedApart.h"
#include "sdk/core/util/SDKLog.h"
#include "sdk/core/util/UserUtils.h"

using Engine::Format;
using Engine::RecordMember;

namespace {

const std::string PlayerRecord = "(player)";

std::filesystem::path KeyFile() { return Engine::DataRoot() / "saves.key"; }

// Text that cannot be parsed and a value that does not fit the field's type both end in the log,
// so one bad field does not keep the others from loading.
void Read(const SaveClassRecord& record, const RecordMember& field, const std::string& text) {
  std::string error;
  Engine::JsonValue value;
  if (Engine::ParseJson(text, value, error)) {
    try {
      Engine::JsonReader reader;
      field.Type->Replace(value, field.In(), reader);
      return;
    } catch (const std::exception& wrong) {
      error = wrong.what();
    }
  }
  SDKLog::Error(Format("The saved {0}.{1} is unreadable and begins anew: {2}", record.Name, field.JsonName, error));
}

// Server records belong to the pair of player and server: player "p1" on "host:1" owns "p1
// host:1", apart from what he has on "host:2".
std::string OwnerOfServer(const std::string& player, const std::string& address) { return player + ' ' + address; }

void ReportDuplicateKeys() {
  std::set<std::string> places;
  for (const SaveClassRecord& record : SaveClasses::All())
    if (!places.insert(record.Place()).second) SDKLog::Error(Format("Two classes are saved as {0}", record.Place()));
}

}  // namespace

// The text must already be JSON. A second Set of the same field replaces the first.
void SaveStores::Changes::Set(const SaveClassRecord& record, const RecordMember& field, std::string text) {
  (record.IsWithPlayer(field) ? Synced : Local)[record.Place()][field.JsonName] = std::move(text);
}

// A field that cannot be serialized keeps its saved value, and the other fields are still saved.
void SaveStores::Changes::Take(const SaveClassRecord& record, const RecordMember& field) {
  // The text is made before Set runs, so a field that throws leaves no entry at all, not an empty
  // one.
  Engine::Guarded([&] { Set(record, field, ToText(Engine::WriteValue(*field.Type, field.In()))); });
}

SaveStores::SaveStores(Engine::Loop& loop) : Service(loop) {
  loop.In(Engine::Phase::FrameEnd).Add(this, &SaveStores::SaveWaiting);
  loop.In(Engine::Phase::FrameEnd).Add(this, &SaveStores::WarnOfFailure);
}

void SaveStores::Open() {
  // The changes of the present player must be written while his records are still open, since
  // Close drops them.
  SaveAll();
  Close();
  ReportDuplicateKeys();
  try {
    _device = std::make_unique<Engine::RecordStore>(Engine::DataRoot() / "saves.db", KeyFile());
    // The order matters: the import may store the id that FindPlayer reads, and OpenPlayer needs
    // the id and server found there.
    ImportPlayerFiles();
    FindPlayer();
    OpenPlayer();
  } catch (...) {
    // Without this, a failure after the first step would leave the device store open with no
    // player.
    Close();
    throw;
  }
  if (SaveManager::BeforeLoading) SaveManager::BeforeLoading();
  for (const SaveClassRecord& record : SaveClasses::All()) {
    // Load touches only fields with a stored value, so without the defaults the others would keep
    // the values of the player before.
    record.RestoreDefaults();
    Load(record);
  }
}

// Also called when the server changes, as the owners are fixed when the records are built. Before
// the first server the map stays empty.
void SaveStores::OpenPlayer() {
  Engine::PlayerRecordStore::Owners ofServer;
  if (!_server.empty())
    for (const SaveClassRecord& record : SaveClasses::All())
      if (record.IsOfServer()) ofServer[record.Place()] = OwnerOfServer(_id, _server);
  _player = std::make_unique<Engine::PlayerRecordStore>(
      *_device, _id, MakeSaveMerger(), SaveManager::Transport ? SaveManager::Transport() : nullptr, ofServer);
  _player->ChangedElsewhere.Add(this, [] { SaveManager::OnChangedElsewhere.Raise(); });
}

// Older builds kept the synced records of each player in a file of its own.
void SaveStores::ImportPlayerFiles() {
  const std::filesystem::path folder = Engine::DataRoot() / "players";
  if (!exists(folder)) return;
  std::multimap<std::filesystem::file_time_type, std::filesystem::path> files;  // the last player comes last
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.path().extension() == ".db") files.emplace(entry.last_write_time(), entry.path());
  // An id that the device already has wins over those in the files.
  const bool isPlayerKnown = !_device->Load(PlayerRecord).empty();
  Engine::StoredRecords imported;
  for (const auto& [time, path] : files) {
    Engine::RecordStoreFile file(path, KeyFile());
    const std::string player = file.Read("(device)")["player"];
    if (player.empty()) continue;  // the game has died while it made the file
    // Each file overwrites the id of the one before, so of two files written at 10:00 and 12:00
    // the later one names the player.
    if (!isPlayerKnown) imported[PlayerRecord]["id"] = UserUtils::HasConstantUserId() ? UserUtils::UserId() : player;
    for (const std::string& record : file.Names())
      imported[Engine::PlayerRecordStore::NameInDevice(player, record)] = file.Read(record);
  }
  _device->SaveTogether(std::move(imported));
  // The old files may go only once their records are on the disk. After a failure the folder
  // stays, and the next Open tries again.
  _device->WaitForSaves();
  if (_device->HasFailed()) throw std::runtime_error("The saves of an older build cannot be imported");
  remove_all(folder);
}

// The present player stays in use, with his changes saved first. Only FindPlayer reads the new id.
void SaveStores::ChoosePlayer(const std::string& id) {
  SaveAll();
  if (_device) _device->Save(PlayerRecord, {{"id", id}});
}

// What a game has kept before its first server goes on there.
void SaveStores::EnterServer(const std::string& address) {
  if (!_player || address == _server) return;
  SaveAll();
  // OpenPlayer reads the new address, so the exchange comes after the old server's records are
  // saved and before the new ones are opened.
  const bool isFirst = std::exchange(_server, address).empty();
  OpenPlayer();
  for (const SaveClassRecord& record : SaveClasses::All()) {
    if (!record.IsOfServer()) continue;
    if (isFirst) {
      // Going from no server to "A" keeps the values in memory and writes them under "A". Going on
      // to "B" loads what is stored for "B", or the defaults.
      _waiting.insert(record.Type);
    } else {
      record.RestoreDefaults();
      Load(record);
    }
  }
  SaveWaiting();
  _device->Save(PlayerRecord, {{"server", address}});
}

void SaveStores::Close() {
  // The player's records refer to the device store, so they must go first.
  _player.reset();
  _device.reset();
}

// The id names the records with all progress. It is the first one that the player had on this device, whatever the
// servers call him.
void SaveStores::FindPlayer() {
  Engine::StoredRecord known = _device->Load(PlayerRecord);
  _id = known["id"];
  _server = known["server"];
  // The id in the store leads, and the preferences take it over only if they have none. With no id
  // in the store it goes the other way.
  if (!_id.empty() && !UserUtils::HasConstantUserId()) UserUtils::SetConstantUserId(_id);
  if (_id.empty()) _id = UserUtils::ConstantUserId();
  if (_id.empty()) throw std::runtime_error("The player id cannot be read from the preferences");
  _device->Save(PlayerRecord, {{"id", _id}});
}

// Older builds kept some members of the device with the player.
void SaveStores::Load(const SaveClassRecord& record) {
  const Engine::StoredRecord ofPlayer = _player->Load(record.Place()), ofDevice = _device->Load(record.Place());
  for (const RecordMember& field : record.Fields().Members) {
    const auto synced = ofPlayer.find(field.JsonName), local = ofDevice.find(field.JsonName);
    // Once such a field has been saved to the device, that copy wins and the player's old one is
    // no longer read.
    if (!record.IsWithPlayer(field) && local != ofDevice.end())
      Read(record, field, local->second);
    else if (synced != ofPlayer.end())
      Read(record, field, synced->second);
  }
}

bool SaveStores::LoadChanges(const SaveClassRecord& record) {
  const Engine::StoredRecord stored = _player->Load(record.Place());
  bool hasNews = false;
  for (const RecordMember& field : record.Fields().Members) {
    const auto found = stored.find(field.JsonName);
    if (found == stored.end() || !record.IsSynced(field)) continue;
    // Comparing the serialized text leaves fields alone that already hold the stored value.
    if (found->second == ToText(Engine::WriteValue(*field.Type, field.In()))) continue;
    Read(record, field, found->second);
    // Fetched members are taken over too, but if nothing else differs the result is false and no
    // OnRestored runs.
    hasNews |= record.RuleOf(field).How != Merge::Fetched;
  }
  return hasNews;
}

void SaveStores::Import(const SaveClassRecord& record, const Engine::JsonValue& fields) {
  // Imports only into a class with no record in either place, so existing progress is not
  // overwritten. The values in memory stay as they are.
  if (!_player || !_device->Load(record.Place()).empty() || !_player->Load(record.Place()).empty()) return;
  Changes changes;
  for (const RecordMember& field : record.Fields().Members)
    if (const Engine::JsonValue* value = fields.Find(field.JsonName)) changes.Set(record, field, ToText(*value));
  Write(std::move(changes));
  Flush();
}

void SaveStores::Restore(const Engine::Action<bool>& done, const std::function<bool()>& isWelcome) {
  // Posted, so that the caller does not get its answer while still inside this call.
  if (!_player) return Engine::PostToMain([done] { done(false); });
  SaveAll();
  const auto onMerged = [this, done](bool isDifferent) {
    bool hasNews = false;
    if (isDifferent)
      for (const SaveClassRecord& record : SaveClasses::All()) hasNews |= LoadChanges(record);
    // All classes are read before the first OnRestored, so a handler that looks at another class
    // finds its new values.
    if (hasNews)
      for (const SaveClassRecord& record : SaveClasses::All())
        if (record.OnRestored) Engine::Guarded(record.OnRestored);
    done(hasNews);
  };
  // What has changed since the request must not be taken back.
  const auto isWelcomeNow = [this, isWelcome] {
    if (!isWelcome()) return false;
    SaveChanges();
    return true;
  };
  _player->Restore({this, onMerged}, isWelcomeNow);
}

void SaveStores::SaveLater(std::type_index type, const Engine::Action<>& done) {
  // Three calls for one class in a frame give one write, after which the gathered callbacks are
  // raised together.
  _waiting.insert(SaveClasses::Of(type).Type);
  _callbacks.Add(done);
}

void SaveStores::EndTransaction() {
  // Transactions may nest: at a count of 2 the inner end leaves 1, and nothing is written until
  // the outer end reaches 0.
  --_openTransactions;
  SaveWaiting();
}

void SaveStores::SaveWaiting() {
  if (_waiting.empty() || _openTransactions > 0) return;
  // Both are emptied first, so a request that arrives during the write starts the next batch. If
  // the store is closed, the batch is dropped along with its callbacks.
  const std::set<std::type_index> types = std::exchange(_waiting, {});
  Engine::Event<> callbacks = std::exchange(_callbacks, {});
  if (!_player) return;
  Changes changes;
  for (const SaveClassRecord& record : SaveClasses::All())
    if (types.contains(record.Type))
      for (const RecordMember& field : record.Fields().Members)
        if (!(field.Flags & SavedApart)) changes.Take(record, field);
  Write(std::move(changes), std::move(callbacks));
}

// Writes at once, even in an open transaction. The names are those of the members, not of the
// JSON, and an unknown one is skipped without changing the result.
bool SaveStores::SaveFields(const SaveClassRecord& record, const std::vector<std::string>& names) {
  if (!_player) return false;
  Changes changes;
  for (const RecordMember& field : record.Fields().Members)
    if (std::find(names.begin(), names.end(), field.Name) != names.end()) changes.Take(record, field);
  Write(std::move(changes));
  return true;
}

void SaveStores::SaveText(const SaveClassRecord& record, std::string_view name, std::string text) {
  if (!_player) return;
  Changes changes;
  for (const RecordMember& field : record.Fields().Members)
    if (field.Name == name) changes.Set(record, field, std::move(text));
  Write(std::move(changes));
}

void SaveApart(std::type_index type, const char* member, std::function<std::string()> write) {
  // The task keeps the bare pointer to the member's name until the text is saved, so pass a
  // literal or something that lives as long.
  Engine::RunTask([&record = SaveClasses::Of(type), member, write = std::move(write)]() -> Engine::Task<> {
    std::string text = co_await Engine::BesideFrames(write);
    Engine::Loop::Of<SaveStores>().SaveText(record, member, std::move(text));
  });
}

void SaveStores::SaveChanges() {
  for (const SaveClassRecord& record : SaveClasses::All()) _waiting.insert(record.Type);
  SaveWaiting();
}

void SaveStores::SaveAll() {
  if (!_player) return;
  SaveChanges();
  Flush();
}

void SaveStores::WaitForSaves() {
  if (_device) _device->WaitForSaves();
}

void SaveStores::Flush() {
  if (_device) _device->Flush();
}

// Callers check that the player's records are open. Both kinds of changes go in one call, so that
// they form one transaction.
void SaveStores::Write(Changes changes, Engine::Event<> callbacks) {
  Engine::Action<> done;
  if (!callbacks.IsEmpty()) done = {this, [callbacks] { callbacks.Raise(); }};
  _player->SaveTogether(std::move(changes.Synced), std::move(done), std::move(changes.Local));
}

void SaveStores::WarnOfFailure() {
  // Warns once per failure: when saving fails the flag turns true and the alert shows, and when it
  // works again the flag turns false silently, ready for the next failure.
  if (HasFailed() != _hasWarned && (_hasWarned = !_hasWarned)) SaveAlerts::SavingFails();
}
