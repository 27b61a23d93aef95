/*
 * Keeps records as text in one SQLite table, by kind and key, and gets the file working again when
 * it is damaged. The reading and writing methods go through Prepared, which opens the file if no
 * statements exist. Open tries the file as it is, then without its log, and at last starts an
 * empty one. Writes only clear _isSynced; Sync brings them to the disk.
 */
#include "server/core/Store.h"

#include "engine/base/Log.h"
#include "engine/storage/FilesLock.h"

namespace Server {

// The statements are prepared once, because preparing takes longer than running them.
struct Store::Statements {
  explicit Statements(Engine::SqlDatabase& database)
      : Read(database, "SELECT value FROM records WHERE kind = ? AND key = ?"),
        ReadAll(database, "SELECT key, value FROM records WHERE kind = ? AND key >= ? ORDER BY key"),
        ReadNext(database, "SELECT key, value FROM records WHERE kind = ? AND key > ? ORDER BY key LIMIT 1"),
        Write(database, "INSERT OR REPLACE INTO records(kind, key, value) VALUES(?, ?, ?)"),
        Delete(database, "DELETE FROM records WHERE kind = ? AND key = ?") {}
  Engine::SqlStatement Read, ReadAll, ReadNext, Write, Delete;
};

Store::Store(std::filesystem::path file) : _file(std::move(file)) {
  Engine::MakeFolder(_file.parent_path());
  Open(true);
}

// Defined here because Statements is incomplete in the header, and unique_ptr needs the whole type
// to delete it.
Store::~Store() = default;

void Store::Recover(const Engine::SqlError& error) {
  // A passing error leaves the connection as it is. For others the file is opened again, with the
  // slow check of its content only if the error speaks of damage.
  if (!error.IsPassing()) Open(error.IsDamage());
}

void Store::Open(bool mayBeDamaged) {
  Close();
  if (TryToConnect(mayBeDamaged)) return;
  // A backup may have taken the place of the file, but not of the log that a killed server has left.
  if (std::filesystem::exists(_file.string() + "-wal")) {
    SetAside({"-wal"});
    if (TryToConnect(true)) return;
  }
  SetAside({"-wal", ""});
  Connect();
}

void Store::Close() {
  // The statements belong to the connection, so they have to go first.
  _statements.reset();
  _database.reset();
}

bool Store::TryToConnect(bool mayBeDamaged) {
  try {
    Connect();
    // This reads the whole file, while all players wait.
    if (mayBeDamaged && !_database->IsSound()) throw Engine::SqlError::Damage();
    return true;
  } catch (const Engine::SqlError& error) {
    // Only damage may lead to SetAside. Other errors reach the caller, and the files stay where
    // they are.
    if (!error.IsDamage()) throw;
    Engine::Log::Error("Server: {} is damaged: {}", _file.string(), error.what());
    // Has to come before Close: SQLite normally merges the log into the file and deletes it when
    // the last connection closes, but SetAside still looks for it.
    if (_database) _database->KeepLog();
    Close();
    return false;
  }
}

Store::Statements& Store::Prepared() {
  if (!_statements) Open(false);
  return *_statements;
}

void Store::Connect() {
  _database = std::make_unique<Engine::SqlDatabase>(_file);
  permissions(_file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  _database->Run("PRAGMA journal_mode = WAL");
  // In this mode a commit does not wait for the disk, which is why Sync exists.
  _database->Run("PRAGMA synchronous = NORMAL");
  _database->Run("PRAGMA journal_size_limit = 16777216");  // of the log, which grows while somebody makes a backup
  _database->Run(
      "CREATE TABLE IF NOT EXISTS records(kind TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL,"
      " PRIMARY KEY(kind, key)) WITHOUT ROWID");
  // Set last, so that it stays null if a step above throws. Prepared then opens the file again at
  // the next call.
  _statements = std::make_unique<Statements>(*_database);
}

void Store::SetAside(std::initializer_list<const char*> endings) const {
  using std::filesystem::exists;
  std::string aside;
  // Looks for a number that is free for both the file and its log, so that parts of different
  // accidents never mix. If only "damaged-1-wal" exists, the number is 2.
  for (int number = 1; aside.empty() || exists(aside) || exists(aside + "-wal"); ++number)
    aside = Engine::Format("{}.damaged-{}", _file.string(), number);
  for (const char* ending : endings)
    if (const std::string part = _file.string() + ending; exists(part)) {
      Engine::Log::Error("Server: {} is set aside as {}", part, aside + ending);
      std::filesystem::rename(part, aside + ending);
    }
  std::filesystem::remove(_file.string() + "-shm");  // the index of the log
}

std::optional<std::string> Store::Read(std::string_view table, std::string_view key) {
  Engine::SqlStatement& read = Prepared().Read;
  read.Bind(1, table);
  read.Bind(2, key);
  std::optional<std::string> text;
  if (read.Step()) text = read.Bytes(0);
  // Ends the read. A statement left open would hold its snapshot and keep SQLite from clearing the
  // log.
  read.Reset();
  return text;
}

// Keys with the prefix stand together in the sorted order, so reading stops at the first other
// one: for "A/" it takes "A/1" and "A/2" and stops at "B/1".
std::vector<std::pair<std::string, std::string>> Store::ReadAll(std::string_view table, std::string_view prefix) {
  Engine::SqlStatement& read = Prepared().ReadAll;
  read.Bind(1, table);
  read.Bind(2, prefix);
  std::vector<std::pair<std::string, std::string>> records;
  while (read.Step() && read.Bytes(0).starts_with(prefix)) records.emplace_back(read.Bytes(0), read.Bytes(1));
  read.Reset();
  return records;
}

std::optional<std::pair<std::string, std::string>> Store::ReadNext(std::string_view table, std::string_view key) {
  Engine::SqlStatement& read = Prepared().ReadNext;
  read.Bind(1, table);
  read.Bind(2, key);
  std::optional<std::pair<std::string, std::string>> next;
  if (read.Step()) next.emplace(read.Bytes(0), read.Bytes(1));
  read.Reset();
  return next;
}

void Store::Write(std::string_view table, std::string_view key, std::string_view text) {
  Engine::SqlStatement& write = Prepared().Write;
  write.Bind(1, table);
  write.Bind(2, key);
  write.Bind(3, text);
  write.Run();
  _isSynced = false;
}

void Store::Delete(std::string_view table, std::string_view key) {
  Engine::SqlStatement& remove = Prepared().Delete;
  remove.Bind(1, table);
  remove.Bind(2, key);
  remove.Run();
  _isSynced = false;
}

void Store::Sync() {
  if (_isSynced || !_database) return;
  _database->Sync();
  // Not reached if the sync throws, so the next call tries again.
  _isSynced = true;
}

// A record that cannot be read counts as missing. Its key is not logged, because it may belong to a person.
bool Store::IsRead(std::string_view table, bool isRead) {
  if (!isRead) Engine::Log::Error("Server: a record in {} cannot be read: {}", table, _error);
  return isRead;
}

}  // namespace Server
