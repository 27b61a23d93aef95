#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/data/RecordStoreSql.h"

namespace Engine {

class FileLock;

// What the store keeps of a record: its members' names with their JSON texts.
using StoredRecord = std::map<std::string, std::string>;
using StoredRecords = std::map<std::string, StoredRecord>;

// The records in an encrypted database. Each is kept whole in its last two states, so that one can be damaged; beside
// the file stands a copy of it for when more is. Several processes may use the same files. One thread at a time.
class RecordStoreFile {
 public:
  RecordStoreFile(std::filesystem::path file, std::filesystem::path key);

  StoredRecord Read(const std::string& record);
  std::set<std::string> Names();
  // Changes the named members of all these records in one transaction; false when they were so already.
  bool Write(const StoredRecords& changes);
  void Sync();            // what was written survives a loss of power
  void Backup();          // renews the copy
  bool HasOtherWriter();  // since the last call

 private:
  struct State {
    std::int64_t Count = -1;  // how many members make it whole
    StoredRecord Members;
    bool IsWhole() const { return static_cast<std::int64_t>(Members.size()) == Count; }
  };
  using States = std::map<std::int64_t, State, std::greater<>>;  // by generation, newest first
  struct Chosen {
    std::int64_t Generation = 0, Newest = 0;
    StoredRecord Members;
  };

  enum class KeyFit { NoRecords, Opens, OpensNothing };

  template <class F>
  auto Use(F work);
  void Open();
  void LoadKey(FileLock& keyFile);
  KeyFit TryKey(const std::optional<std::string>& key) const;
  void SetAside() const;
  std::string Connect();
  bool Change(const std::string& record, const StoredRecord& changes);
  void Rebuild();
  void FinishRebuild();
  void Collect(const std::filesystem::path& file, std::map<std::string, States>& records) const;
  void Take(const SqlStatement& row, const std::string& record, States& states) const;
  Chosen Choose(const std::string& record);
  Chosen Choose(const std::string& record, States states) const;
  void Insert(SqlDatabase& database, const std::string& record, std::int64_t generation,
              const StoredRecord& members) const;
  std::filesystem::path Beside(const char* ending) const;

  std::filesystem::path _path, _keyPath;
  std::string _key;
  std::unique_ptr<SqlDatabase> _database;
  std::int64_t _version = 0;
};

}  // namespace Engine
