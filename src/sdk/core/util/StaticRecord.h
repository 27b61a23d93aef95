#pragma once
#include <algorithm>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

// A class whose values are all static: what the game saves, or what can be changed from afar.
struct StaticRecord {
  explicit StaticRecord(const std::type_info& type);

  std::string Name;  // of the class, without its namespace
  std::type_index Type;
  void (*KeepDefaults)() = nullptr;  // remembers the values that the class begins with; only the first call counts
  void (*RestoreDefaults)() = nullptr;
};

// All of one kind, ordered by name, in whatever order they came before main. No value is read until All is called.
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

  // For tests: puts others in their place, or none, and gives back the ones that were there.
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
