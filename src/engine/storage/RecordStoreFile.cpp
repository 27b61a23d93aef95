#include "engine/storage/RecordStoreFile.h"

#include <sys/stat.h>

#include <algorithm>

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/data/Bytes.h"
#include "engine/data/Cipher.h"
#include "engine/storage/FilesLock.h"

namespace Engine {

namespace {
std::optional<std::string> ParseKey(const std::string& text) {
  std::optional<std::string> key = FromBase64(text);
  return key && key->size() == SealKeySize ? key : std::nullopt;
}

// Writes a key file in place, because its lock must stay on the same file. The old content goes to a ".replaced" file.
void WriteKey(FileLock& file, const std::filesystem::path& path, const std::string& key) {
  if (file.Size() > 0) {
    FileLock replaced(path.string() + ".replaced");
    replaced.Write(file.Read() + "\n");
    replaced.Sync();
  }
  file.Resize(0);
  file.Write(ToBase64(key));
  file.Sync();
}

// The associated data of a sealed value, which ensures that it decrypts only in the row it was written for.
std::string SealContextOf(const std::string& record, std::int64_t generation, std::int64_t count,
                          std::string_view member) {
  return Format("{} {} {} {}{}", generation, count, record.size(), record, member);
}

void Prepare(SqlDatabase& database) {
  database.Run("PRAGMA journal_mode = WAL");
  database.Run("PRAGMA synchronous = NORMAL");
  database.Run(
      "CREATE TABLE IF NOT EXISTS members(record TEXT NOT NULL, generation INTEGER NOT NULL, count INTEGER NOT NULL,"
      " member TEXT NOT NULL, value BLOB NOT NULL, PRIMARY KEY(record, generation, member)) WITHOUT ROWID");
}
}  // namespace

// Runs the work under the lock between processes, for which the key file also serves. If the file turns out to be
// damaged, it is rebuilt and the work retried.
template <class F>
auto RecordStoreFile::RunLocked(F work) {
  FileLock lock(_keyPath);
  for (bool isDamaged = false;; isDamaged = true) {
    try {
      if (isDamaged || !_database || _database->WasReplaced()) Open(lock, isDamaged);
      return work();
    } catch (const SqlError& error) {
      if (!error.IsDamage() || isDamaged) throw;
      Log::Warning("{}", error.what());
    }
  }
}

RecordStoreFile::RecordStoreFile(std::filesystem::path file, std::filesystem::path key)
    : _path(std::move(file)), _keyPath(std::move(key)) {
  MakeFolder(_path.parent_path());
  MakeFolder(_keyPath.parent_path());
  RunLocked([] {});
}

std::filesystem::path RecordStoreFile::PathWithSuffix(const char* ending) const { return _path.string() + ending; }

void RecordStoreFile::Open(FileLock& keyFile, bool isDamaged) {
  _database.reset();
  FinishRebuild();
  LoadKey(keyFile);
  Content own = ReadContent(_path);
  const Content copy = ReadContent(PathWithSuffix(".copy"));
  bool isCopyOld = copy.IsDamaged || HasNewer(own, copy);
  if (isDamaged || own.IsDamaged || HasNewer(copy, own)) {
    Log::Error("{} is {}; recovering the readable records", _path.string(), exists(_path) ? "damaged" : "missing");
    Rebuild(std::move(own), copy);
    isCopyOld = true;
  }
  _database = std::make_unique<SqlDatabase>(_path);
  Prepare(*_database);
  _version = _database->Version();
  if (!isCopyOld) return;
  try {
    WriteCopy();
  } catch (const std::exception& error) {
    Log::Warning("The copy of the saves cannot be renewed: {}", error.what());
  }
}

// Takes the key from the key file or from its copy, whichever opens the records, and repairs the other one.
void RecordStoreFile::LoadKey(FileLock& keyFile) {
  chmod(_keyPath.c_str(), 0600);
  const std::filesystem::path copyPath = _keyPath.string() + ".copy";
  FileLock copyFile(copyPath);
  const std::optional<std::string> own = ParseKey(keyFile.Read()), copied = ParseKey(copyFile.Read());

  const KeyFit fit = TryKey(own);
  const bool copyOpens = fit == KeyFit::OpensNothing && TryKey(copied) == KeyFit::Opens;
  if (fit == KeyFit::OpensNothing && !copyOpens)
    throw LostKeyError(Format("The key {} does not open {}", _keyPath.string(), _path.string()));
  _key = copied && (!own || copyOpens) ? *copied : own ? *own : RandomBytes(SealKeySize);

  if (own != _key) {
    if (copied) Log::Warning("{}: the key is missing or damaged and is restored from its copy", _keyPath.string());
    WriteKey(keyFile, _keyPath, _key);
  }
  // An empty store cannot verify the key, so a differing copy is kept: it may be the key of another store.
  if (!copied || (copied != _key && fit == KeyFit::Opens)) WriteKey(copyFile, copyPath, _key);
}

RecordStoreFile::KeyFit RecordStoreFile::TryKey(const std::optional<std::string>& key) const {
  KeyFit fit = KeyFit::NoRecords;
  for (const std::filesystem::path& file : {_path, PathWithSuffix(".copy")}) {
    if (!exists(file)) continue;
    try {
      SqlDatabase database(file);
      SqlStatement rows(database, "SELECT generation, count, member, value, record FROM members");
      while (rows.Step()) {
        const std::string place =
            SealContextOf(std::string(rows.Bytes(4)), rows.Number(0), rows.Number(1), rows.Bytes(2));
        if (key && Unseal(*key, rows.Bytes(3), place)) return KeyFit::Opens;
        fit = KeyFit::OpensNothing;
      }
    } catch (const SqlError&) {
      // ReadContent runs into the same error and handles it.
    }
  }
  return fit;
}

StoredRecord RecordStoreFile::Read(const std::string& record) {
  return RunLocked([&] { return Choose(record).Members; });
}

std::set<std::string> RecordStoreFile::Names() {
  return RunLocked([&] {
    std::set<std::string> names;
    SqlStatement rows(*_database, "SELECT DISTINCT record FROM members");
    while (rows.Step()) names.emplace(rows.Bytes(0));
    return names;
  });
}

bool RecordStoreFile::Write(const StoredRecords& changes) {
  return RunLocked([&] {
    SqlTransaction transaction(*_database);
    bool hasChanged = false;
    for (const auto& [record, members] : changes) hasChanged |= Change(record, members);
    transaction.Commit();
    return hasChanged;
  });
}

bool RecordStoreFile::Change(const std::string& record, const StoredRecord& changes) {
  const Chosen current = Choose(record);
  StoredRecord next = current.Members;
  for (const auto& [member, text] : changes) next[member] = text;
  if (next == current.Members) return false;
  Insert(*_database, record, current.Generation + 1, next);
  SqlStatement deleteOld(*_database, "DELETE FROM members WHERE record = ? AND generation < ?");
  deleteOld.Bind(1, record);
  deleteOld.Bind(2, current.Generation);
  deleteOld.Run();
  return true;
}

void RecordStoreFile::Sync() {
  if (_database) _database->Sync();
}

bool RecordStoreFile::HasOtherWriter() {
  const std::int64_t before = _version;
  if (_database) _version = _database->Version();
  return _version != before;
}

void RecordStoreFile::Backup() {
  RunLocked([this] { WriteCopy(); });
}

void RecordStoreFile::WriteCopy() {
  const std::filesystem::path unfinished = PathWithSuffix(".copying");
  remove(unfinished);
  SqlStatement copy(*_database, "VACUUM INTO ?");
  const std::string target = unfinished.string();
  copy.Bind(1, target);
  copy.Run();
  if (ReadContent(unfinished).IsDamaged) throw SqlError::Damage();  // it must not replace an intact copy
  FileLock(unfinished).Sync();
  rename(unfinished, PathWithSuffix(".copy"));
}

void RecordStoreFile::Insert(SqlDatabase& database, const std::string& record, std::int64_t generation,
                             const StoredRecord& members) const {
  const auto count = static_cast<std::int64_t>(members.size());
  SqlStatement insert(database, "INSERT INTO members(record, generation, count, member, value) VALUES(?, ?, ?, ?, ?)");
  for (const auto& [member, text] : members) {
    const std::string sealed = Seal(_key, text, SealContextOf(record, generation, count, member));
    insert.Bind(1, record);
    insert.Bind(2, generation);
    insert.Bind(3, count);
    insert.Bind(4, member);
    insert.BindBytes(5, sealed);
    insert.Run();
  }
}

// Returns the newest generation of a record.
RecordStoreFile::Chosen RecordStoreFile::Choose(const std::string& record) {
  States states;
  SqlStatement rows(*_database, "SELECT generation, count, member, value FROM members WHERE record = ?");
  rows.Bind(1, record);
  while (rows.Step())
    if (!ReadRow(rows, record, states)) throw SqlError::Damage();
  if (!AreComplete(states)) throw SqlError::Damage();
  return Choose(std::move(states));
}

// Returns the newest complete generation or, if there is none, the newest readable value of each member.
RecordStoreFile::Chosen RecordStoreFile::Choose(States states) {
  Chosen chosen;
  for (auto& [generation, state] : states) {
    if (state.IsComplete()) return {generation, std::move(state.Members)};
    chosen.Generation = std::max(chosen.Generation, generation);
    chosen.Members.merge(state.Members);
  }
  return chosen;
}

bool RecordStoreFile::AreComplete(const States& states) {
  return std::all_of(states.begin(), states.end(), [](const auto& entry) { return entry.second.IsComplete(); });
}

// Returns false if the row does not decrypt.
bool RecordStoreFile::ReadRow(const SqlStatement& row, const std::string& record, States& states) const {
  const std::int64_t generation = row.Number(0), count = row.Number(1);
  const std::string_view member = row.Bytes(2);
  auto text = Unseal(_key, row.Bytes(3), SealContextOf(record, generation, count, member));
  if (!text) return false;
  states[generation].Count = count;
  states[generation].Members.emplace(member, std::move(*text));
  return true;
}

RecordStoreFile::Content RecordStoreFile::ReadContent(const std::filesystem::path& file) const {
  Content content;
  std::error_code isMissing;
  if (file_size(file, isMissing) == 0 || isMissing) return content;
  // If damage ends the first pass, the second one reads the rows behind it.
  for (const char* order : {"", " ORDER BY record DESC, generation DESC, member DESC"}) {
    try {
      SqlDatabase database(file);
      content.IsDamaged |= !database.IsSound();
      // A process that dies while it makes the file leaves one without a table.
      if (!content.IsDamaged && !SqlStatement(database, "SELECT 1 FROM sqlite_master").Step()) break;
      const std::string sql = std::string("SELECT generation, count, member, value, record FROM members") + order;
      SqlStatement rows(database, sql.c_str());
      while (rows.Step()) {
        const std::string record(rows.Bytes(4));
        content.IsDamaged |= !ReadRow(rows, record, content.Records[record]);
      }
      break;
    } catch (const SqlError& error) {
      if (!error.IsDamage()) throw;
      content.IsDamaged = true;
    }
  }
  for (const auto& [record, states] : content.Records) content.IsDamaged |= !AreComplete(states);
  return content;
}

// Returns whether any record has a newer complete generation here than in the other file.
bool RecordStoreFile::HasNewer(const Content& content, const Content& other) {
  const auto newest = [](const States& states) {
    const auto complete =
        std::find_if(states.begin(), states.end(), [](const auto& entry) { return entry.second.IsComplete(); });
    return complete == states.end() ? 0 : complete->first;
  };
  return std::any_of(content.Records.begin(), content.Records.end(), [&](const auto& entry) {
    const auto found = other.Records.find(entry.first);
    return newest(entry.second) > (found == other.Records.end() ? 0 : newest(found->second));
  });
}

// Writes the newest states of both files into a new one, which replaces the damaged file.
void RecordStoreFile::Rebuild(Content own, const Content& copy) {
  for (const auto& [record, states] : copy.Records)
    for (const auto& [generation, state] : states) {
      State& known = own.Records[record][generation];
      if (known.IsComplete()) continue;
      if (state.IsComplete())
        known = state;
      else
        known.Members.insert(state.Members.begin(), state.Members.end());
    }

  const std::filesystem::path unfinished = PathWithSuffix(".rebuilding");
  for (const char* ending : {"", "-wal", "-shm"}) remove(std::filesystem::path(unfinished.string() + ending));
  {
    SqlDatabase database(unfinished);
    Prepare(database);
    SqlTransaction transaction(database);
    for (auto& [record, states] : own.Records) {
      const std::int64_t newest = states.empty() ? 0 : states.begin()->first;
      Insert(database, record, newest + 1, Choose(std::move(states)).Members);
    }
    transaction.Commit();
  }
  FileLock(unfinished).Sync();

  std::error_code ignored;  // keeping the damaged file for diagnosis is best effort
  for (const char* ending : {"", "-wal"})
    copy_file(PathWithSuffix(ending), PathWithSuffix((std::string(".damaged") + ending).c_str()),
              std::filesystem::copy_options::overwrite_existing, ignored);
  rename(unfinished, PathWithSuffix(".rebuilt"));
  FinishRebuild();
}

// The rebuilt file must never be opened with the damaged file's write-ahead log, even after a crash between these
// steps.
void RecordStoreFile::FinishRebuild() {
  if (!exists(PathWithSuffix(".rebuilt"))) return;
  remove(PathWithSuffix("-wal"));
  remove(PathWithSuffix("-shm"));
  rename(PathWithSuffix(".rebuilt"), _path);
}

}  // namespace Engine
