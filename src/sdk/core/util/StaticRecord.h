#pragma once
#include <algorithm>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

// The registration of a class of static fields: a save class or a remote config class.
struct StaticRecord {
  explicit StaticRecord(const std::type_info& type);

  std::string Name;  // of the class, without its namespace
  std::type_index Type;
  void (*KeepDefaults)() = nullptr;  // stores the initial values; only the first call has an effect
  void (*RestoreDefaults)() = nullptr;
};

// The registry of one kind of StaticRecord, sorted by name so that the order of static initialization does not matter.
// No field is read before All is called.
template <class Record>
class StaticRecords {
 public:
  static void Add(Record record) {
    Registered().push_back(std::move(record));
    _isReady = false;
  }

  static const std::vector<Record>& All() {
    std::vector<Record>& all = Registered();
    if (_isReady) return all;
    std::sort(all.begin(), all.end(), [](const Record& a, const Record& b) {
      return std::pair(a.Name, std::string_view(a.Type.name())) < std::pair(b.Name, std::string_view(b.Type.name()));
    });
    for (const Record& record : all) record.KeepDefaults();
    _isReady = true;
    return all;
  }

  static const Record& Of(std::type_index type) {
    for (const Record& record : All())
      if (record.Type == type) return record;
    throw std::logic_error(std::string("Not registered: ") + type.name());
  }

  // For tests: replaces the registered records and returns the previous ones.
  static std::vector<Record> Exchange(std::vector<Record> records) {
    _isReady = false;
    return std::exchange(Registered(), std::move(records));
  }

  static void ResetStaticVariables() {
    for (const Record& record : All()) record.RestoreDefaults();
  }

 private:
  static std::vector<Record>& Registered() {
    static std::vector<Record> all;
    return all;
  }
  static inline bool _isReady = false;
};
