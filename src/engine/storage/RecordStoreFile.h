#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/storage/RecordStoreSql.h"

namespace Engine {

class FileLock;

// A record in stored form: the JSON text of each member, by member name.
using StoredRecord = std::map<std::string, std::string>;
using StoredRecords = std::map<std::string, StoredRecord>;

// The records are intact, but neither the key file nor its copy decrypts them.
class LostKeyError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// The encrypted database file behind a RecordStore, and a backup copy of it. If one of them is damaged, it is rebuilt
// from both. In case both are, each keeps the last two generations of a record. Several processes may share the files.
// Not thread-safe.
class RecordStoreFile {
 public:
  // Throws LostKeyError, and every disk error.
  RecordStoreFile(std::filesystem::path file, std::filesystem::path key);

  StoredRecord Read(const std::string& record);
  std::set<std::string> Names();
  // Changes the given members of all these records in one transaction. Returns false if nothing changed.
  bool Write(const StoredRecords& changes);
  void Sync();            // makes written data survive a power loss
  void Backup();          // updates the backup copy
  bool HasOtherWriter();  // since the last call

 private:
  struct State {
    std::int64_t Count = -1;  // number of members in the complete generation
    StoredRecord Members;
    bool IsComplete() const { return static_cast<std::int64_t>(Members.size()) == Count; }
  };
  using States = std::map<std::int64_t, State, std::greater<>>;  // by generation, newest first
  struct Chosen {
    std::int64_t Generation = 0;
    StoredRecord Members;
  };
  // The readable records of a file.
  struct Content {
    std::map<std::string, States> Records;
    bool IsDamaged = false;  // there were others
  };

  enum class KeyFit { NoRecords, Opens, OpensNothing };

  template <class F>
  auto RunLocked(F work);
  void Open(FileLock& keyFile, bool isDamaged);
  void LoadKey(FileLock& keyFile);
  KeyFit TryKey(const std::optional<std::string>& key) const;
  bool Change(const std::string& record, const StoredRecord& changes);
  void Insert(SqlDatabase& database, const std::string& record, std::int64_t generation,
              const StoredRecord& members) const;
  void WriteCopy();

  Chosen Choose(const std::string& record);
  static Chosen Choose(States states);
  static bool AreComplete(const States& states);
  Content ReadContent(const std::filesystem::path& file) const;
  bool ReadRow(const SqlStatement& row, const std::string& record, States& states) const;
  static bool HasNewer(const Content& content, const Content& other);
  void Rebuild(Content own, const Content& copy);
  void FinishRebuild();
  std::filesystem::path PathWithSuffix(const char* ending) const;

  std::filesystem::path _path, _keyPath;
  std::string _key;
  std::unique_ptr<SqlDatabase> _database;
  std::int64_t _version = 0;
};

}  // namespace Engine
