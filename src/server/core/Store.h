#pragma once
#include <any>
#include <filesystem>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <utility>
#include <vector>

#include "engine/data/Json.h"
#include "engine/storage/RecordStoreSql.h"

namespace Server {

// The server's records by key, in one SQLite file. A record is a described struct that names its table:
//
//   struct Team {
//     static constexpr auto Table = "teams";
//     std::string Name;
//     BOOST_DESCRIBE_CLASS(Team, (), (Name), (), ())
//   };
//   call.Records.Put(teamId, team);
class Store {
 public:
  // A damaged file is set aside, and the store starts empty; or only its log, if the store is sound without it.
  explicit Store(std::filesystem::path file);
  ~Store();

  template <class T>
  std::optional<T> Find(std::string_view key) {
    const std::optional<std::string> text = Read(T::Table, key);
    return text ? Parse<T>(*text) : std::nullopt;
  }
  // Returns a new record if there is none.
  template <class T>
  T Get(std::string_view key) {
    return Find<T>(key).value_or(T{});
  }
  template <class T>
  void Put(std::string_view key, const T& record) {
    Write(T::Table, key, Engine::WriteJson(record));
  }
  template <class T>
  void Remove(std::string_view key) {
    Delete(T::Table, key);
  }
  template <class T>
  void RemoveAll(std::string_view prefix) {
    for (const auto& [key, text] : ReadAll(T::Table, prefix)) Delete(T::Table, key);
  }
  // The records whose keys begin with `prefix`, sorted by key. Keys such as "TEAM/PLAYER" make a list of its own.
  template <class T>
  std::vector<std::pair<std::string, T>> List(std::string_view prefix = {}) {
    std::vector<std::pair<std::string, T>> records;
    for (auto& [key, text] : ReadAll(T::Table, prefix))
      if (std::optional<T> record = Parse<T>(text)) records.emplace_back(std::move(key), *std::move(record));
    return records;
  }

  // The first record after a key, to go through a long list with pauses.
  template <class T>
  std::optional<std::pair<std::string, T>> Next(std::string key) {
    while (auto next = ReadNext(T::Table, key)) {
      key = std::move(next->first);
      if (std::optional<T> record = Parse<T>(next->second)) return std::pair(std::move(key), *std::move(record));
    }
    return std::nullopt;
  }

  // Runs the work as one transaction: if it throws, nothing has changed.
  template <class F>
  void Transact(F work) {
    Prepared();
    Engine::SqlTransaction transaction(*_database);
    work();
    transaction.Commit();
  }
  // What a feature remembers until the server ends, such as a result that takes long to compute.
  template <class T>
  T& Memory() {
    std::any& memory = _memory[typeid(T)];
    if (!memory.has_value()) memory = T();
    return *std::any_cast<T>(&memory);
  }

  // Makes all changes survive a power loss.
  void Sync();
  // Call it after an SqlError. It opens the file again if that can help.
  void Recover(const Engine::SqlError& error);

 private:
  struct Statements;

  template <class T>
  std::optional<T> Parse(const std::string& text) {
    T record{};
    return IsRead(T::Table, Engine::ReadJson(text, record, _error)) ? std::optional(std::move(record)) : std::nullopt;
  }

  Statements& Prepared();  // opens the file again if that has failed before
  void Open(bool mayBeDamaged);
  bool TryToConnect(bool mayBeDamaged);  // returns false if the file is damaged
  void Connect();
  void Close();
  void SetAside(std::initializer_list<const char*> endings) const;
  std::optional<std::string> Read(std::string_view table, std::string_view key);
  std::vector<std::pair<std::string, std::string>> ReadAll(std::string_view table, std::string_view prefix);
  std::optional<std::pair<std::string, std::string>> ReadNext(std::string_view table, std::string_view key);
  void Write(std::string_view table, std::string_view key, std::string_view text);
  void Delete(std::string_view table, std::string_view key);
  bool IsRead(std::string_view table, bool isRead);

  const std::filesystem::path _file;
  std::unique_ptr<Engine::SqlDatabase> _database;
  std::unique_ptr<Statements> _statements;
  bool _isSynced = true;
  std::string _error;
  std::map<std::type_index, std::any> _memory;
};

}  // namespace Server
