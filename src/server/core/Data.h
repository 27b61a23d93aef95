#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/data/Json.h"

namespace Server {

// The text of assets/server/<name>.json. Each file is read once after the start of a server.
const Engine::JsonValue& DataFile(const std::string& name);
void LogUnreadable(const std::string& name, const std::string& error);

// Reads a part of any data file as a described record.
template <class T>
T ReadData(const std::string& name) {
  T data{};
  std::string error;
  if (!Engine::FromJson(DataFile(name), data, error)) LogUnreadable(name, error);
  return data;
}

// Returns the record as JSON. Throws an error that names the member if the record cannot be read.
using DataReader = std::function<Engine::JsonValue(const Engine::JsonValue& file)>;
void RegisterData(const std::string& name, DataReader read);

// Reads the files of all features. Throws an error with the file and the member if something is missing, unknown or
// impossible. Call it before a server's thread begins.
void ReadAllData();

// A feature's data, as a constant beside it. The described record stands for the whole file, and its notes say what
// must be there and which values are possible.
//
//   const Data<RaceData> Race("level_race");
template <class T>
class Data {
 public:
  explicit Data(const char* name) {
    RegisterData(name, [data = _data](const Engine::JsonValue& file) {
      std::string error;
      if (!Engine::FromJson(file, *data, error)) throw std::runtime_error(error);
      return Engine::ToJson(*data);  // this runs the checks of the notes
    });
  }
  const T& operator*() const { return *_data; }
  const T* operator->() const { return _data.get(); }

 private:
  const std::shared_ptr<T> _data = std::make_shared<T>();
};

// Checks for notes.
template <int Least, int Most>
const char* Between(const Engine::JsonValue& value) {
  static const std::string error = Engine::Format("must be from {} to {}", Least, Most);
  const std::int64_t* number = value.AsWhole();
  return number && *number >= Least && *number <= Most ? nullptr : error.c_str();
}
inline const char* NotEmpty(const Engine::JsonValue& value) {
  const std::string* text = value.AsText();
  return text ? text->empty() ? "must not be empty" : nullptr : value.Size() == 0 ? "must not be empty" : nullptr;
}

}  // namespace Server
