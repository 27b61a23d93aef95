/*
 * Wraps SQLite's C interface so that failed calls mostly surface as SqlError and handles are
 * released by destructors. Statements and transactions borrow the connection of an SqlDatabase and
 * must end before it does, because sqlite3_close refuses to close while statements are left. A
 * statement is bound, stepped and reset, after which it can run again.
 */
#include "engine/storage/RecordStoreSql.h"

#include <sqlite3.h>

#include <algorithm>

#include "engine/base/Format.h"

namespace Engine {

namespace {
constexpr int BusyTimeout = 10'000;  // ms

std::string Describe(sqlite3* database, int code) {
  // The message belongs to the latest call on the connection, so it must be read before another
  // call replaces it.
  const char* path = database ? sqlite3_db_filename(database, "main") : nullptr;
  return Format("{}: {}", path ? path : "database", database ? sqlite3_errmsg(database) : sqlite3_errstr(code));
}
}  // namespace

// The low byte is the primary code. SQLITE_IOERR_READ, for example, is 266, and 266 & 0xFF gives
// 10, which is SQLITE_IOERR.
SqlError::SqlError(sqlite3* database, int code) : std::runtime_error(Describe(database, code)), _code(code & 0xFF) {}

SqlError SqlError::Damage() { return {nullptr, SQLITE_CORRUPT}; }

// One flipped bit can surface as almost any error: as a duplicate key, as a read-only file format or as a schema error.
// So everything counts as damage that the disk, the memory or another connection does not explain.
bool SqlError::IsDamage() const {
  constexpr int Others[] = {SQLITE_BUSY, SQLITE_LOCKED, SQLITE_NOMEM,    SQLITE_IOERR,
                            SQLITE_FULL, SQLITE_PERM,   SQLITE_CANTOPEN, SQLITE_INTERRUPT};
  return std::find(std::begin(Others), std::end(Others), _code) == std::end(Others);
}

bool SqlError::IsPassing() const {
  return _code == SQLITE_FULL || _code == SQLITE_BUSY || _code == SQLITE_LOCKED || _code == SQLITE_NOMEM;
}

SqlDatabase::SqlDatabase(const std::filesystem::path& path) {
  const int code = sqlite3_open_v2(path.c_str(), &_database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
  if (code != SQLITE_OK) {
    // SQLite usually hands out a connection even if opening fails, and it holds the message. It is
    // closed by hand, as no destructor runs after a throwing constructor.
    const SqlError error(_database, code);
    sqlite3_close(_database);
    throw error;
  }
  sqlite3_busy_timeout(_database, BusyTimeout);
}

SqlDatabase::~SqlDatabase() { sqlite3_close(_database); }

void SqlDatabase::Run(const char* sql) {
  const int code = sqlite3_exec(_database, sql, nullptr, nullptr, nullptr);
  if (code != SQLITE_OK) throw SqlError(_database, code);
}

bool SqlDatabase::IsSound() {
  SqlStatement check(*this, "PRAGMA integrity_check(1)");  // quick_check does not see rows in a wrong order
  return check.Step() && check.Bytes(0) == "ok";
}

bool SqlDatabase::WasReplaced() {
  int moved = 0;
  return sqlite3_file_control(_database, "main", SQLITE_FCNTL_HAS_MOVED, &moved) == SQLITE_OK && moved;
}

// The number does not change for writes by this connection, and it can be compared only with
// earlier ones from the same connection.
std::int64_t SqlDatabase::Version() {
  SqlStatement version(*this, "PRAGMA data_version");
  return version.Step() ? version.Number(0) : 0;
}

void SqlDatabase::Sync() {
  sqlite3_file* log = nullptr;
  if (sqlite3_file_control(_database, "main", SQLITE_FCNTL_JOURNAL_POINTER, &log) != SQLITE_OK) return;
  if (!log || !log->pMethods) return;  // nothing was written yet
  // Calls the file directly, past the connection, whose error message would not describe a failure
  // here. So the error is built from the code alone.
  const int code = log->pMethods->xSync(log, SQLITE_SYNC_NORMAL);
  if (code != SQLITE_OK) throw SqlError(nullptr, code);
}

void SqlDatabase::KeepLog() { sqlite3_db_config(_database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr); }

SqlStatement::SqlStatement(SqlDatabase& database, const char* sql) : _database(database.Handle()) {
  const int code = sqlite3_prepare_v2(_database, sql, -1, &_statement, nullptr);
  if (code != SQLITE_OK) throw SqlError(_database, code);
}

SqlStatement::~SqlStatement() { sqlite3_finalize(_statement); }

void SqlStatement::Bind(int place, std::int64_t value) { sqlite3_bind_int64(_statement, place, value); }
void SqlStatement::Bind(int place, std::string_view text) {
  // SQLite takes a null pointer for NULL, which is not an empty text.
  sqlite3_bind_text(_statement, place, text.data() ? text.data() : "", static_cast<int>(text.size()), SQLITE_STATIC);
}
void SqlStatement::BindBytes(int place, std::string_view bytes) {
  sqlite3_bind_blob(_statement, place, bytes.data(), static_cast<int>(bytes.size()), SQLITE_STATIC);
}

bool SqlStatement::Step() {
  const int code = sqlite3_step(_statement);
  if (code == SQLITE_ROW) return true;
  if (code == SQLITE_DONE) return false;
  // Built before the reset, while the connection still has the message.
  const SqlError error(_database, code);
  Reset();  // or it would take no new bindings
  throw error;
}

void SqlStatement::Run() {
  while (Step()) {
  }
  Reset();
}

// The result can be ignored: it repeats the error of the last step, which Step has already thrown.
// Bindings are kept.
void SqlStatement::Reset() { sqlite3_reset(_statement); }

std::int64_t SqlStatement::Number(int column) const { return sqlite3_column_int64(_statement, column); }

// The view points into SQLite's memory and ends with the next step or reset. NULL and an empty
// blob both give an empty view.
std::string_view SqlStatement::Bytes(int column) const {
  const void* bytes = sqlite3_column_blob(_statement, column);
  return {static_cast<const char*>(bytes),
          bytes ? static_cast<std::size_t>(sqlite3_column_bytes(_statement, column)) : 0};
}

SqlTransaction::~SqlTransaction() {
  if (_database) sqlite3_exec(_database->Handle(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void SqlTransaction::Commit() {
  // If this throws, _database stays set and the destructor rolls back.
  _database->Run("COMMIT");
  _database = nullptr;
}

}  // namespace Engine
