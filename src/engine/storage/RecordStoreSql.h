#pragma once
#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace Engine {

// An error reported by SQLite.
class SqlError : public std::runtime_error {
 public:
  SqlError(sqlite3* database, int code);
  static SqlError Damage();  // for damage that SQLite does not notice
  bool IsDamage() const;     // true for a corrupt file, false for disk or locking errors
  bool IsPassing() const;    // the connection can be used as before, such as after a full disk

 private:
  int _code;
};

// A connection to an SQLite database.
class SqlDatabase {
 public:
  explicit SqlDatabase(const std::filesystem::path& path);
  ~SqlDatabase();
  SqlDatabase(const SqlDatabase&) = delete;
  SqlDatabase& operator=(const SqlDatabase&) = delete;

  void Run(const char* sql);
  bool IsSound();          // reads every page
  bool WasReplaced();      // another file is now at its path
  std::int64_t Version();  // changes when another connection writes
  void Sync();             // makes committed data survive a power loss
  void KeepLog();          // from now on, closing does not write the log into the file
  sqlite3* Handle() const { return _database; }

 private:
  sqlite3* _database = nullptr;
};

// A prepared SQLite statement.
class SqlStatement {
 public:
  SqlStatement(SqlDatabase& database, const char* sql);
  ~SqlStatement();
  SqlStatement(const SqlStatement&) = delete;
  SqlStatement& operator=(const SqlStatement&) = delete;

  void Bind(int place, std::int64_t value);
  void Bind(int place, std::string_view text);  // the bound data must outlive the steps
  void BindBytes(int place, std::string_view bytes);
  bool Step();   // false after the last row
  void Run();    // runs to the end and resets
  void Reset();  // ready for new bindings

  std::int64_t Number(int column) const;
  std::string_view Bytes(int column) const;

 private:
  sqlite3_stmt* _statement = nullptr;
  sqlite3* _database;
};

// A transaction that is rolled back on destruction unless it was committed.
class SqlTransaction {
 public:
  explicit SqlTransaction(SqlDatabase& database) : _database(&database) { database.Run("BEGIN IMMEDIATE"); }
  ~SqlTransaction();
  void Commit();

 private:
  SqlDatabase* _database;
};

}  // namespace Engine
