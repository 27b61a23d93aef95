#pragma once
#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace Engine {

class SqlError : public std::runtime_error {
 public:
  SqlError(sqlite3* database, int code);
  bool IsDamage() const;  // the file's content is at fault, not the disk or another process

 private:
  int _code;
};

class SqlDatabase {
 public:
  explicit SqlDatabase(const std::filesystem::path& path);
  ~SqlDatabase();
  SqlDatabase(const SqlDatabase&) = delete;
  SqlDatabase& operator=(const SqlDatabase&) = delete;

  void Run(const char* sql);
  bool IsSound();          // reads every page
  bool WasReplaced();      // another file stands at its path now
  std::int64_t Version();  // differs once another connection has written
  void Sync();             // what was committed survives a loss of power
  sqlite3* Handle() const { return _database; }

 private:
  sqlite3* _database = nullptr;
};

class SqlStatement {
 public:
  SqlStatement(SqlDatabase& database, const char* sql);
  ~SqlStatement();
  SqlStatement(const SqlStatement&) = delete;
  SqlStatement& operator=(const SqlStatement&) = delete;

  void Bind(int place, std::int64_t value);
  void Bind(int place, std::string_view text);  // what is bound has to outlive the steps
  void BindBytes(int place, std::string_view bytes);
  bool Step();  // false after the last row
  void Run();   // to its end, ready to be bound anew

  std::int64_t Number(int column) const;
  std::string_view Bytes(int column) const;

 private:
  sqlite3_stmt* _statement = nullptr;
  sqlite3* _database;
};

// Undone unless it is committed.
class SqlTransaction {
 public:
  explicit SqlTransaction(SqlDatabase& database) : _database(&database) { database.Run("BEGIN IMMEDIATE"); }
  ~SqlTransaction();
  void Commit();

 private:
  SqlDatabase* _database;
};

}  // namespace Engine
