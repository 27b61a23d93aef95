#pragma once
#include <string>

#include "engine/data/Json.h"

namespace Server {

// The text of assets/server/<name>.json. Each file is read once.
const Engine::JsonValue& DataFile(const std::string& name);
void LogUnreadable(const std::string& name, const std::string& error);

// Reads a feature's data as a described record. Keep the result:
//
//   static const auto data = ReadData<RaceData>("level_race");
template <class T>
T ReadData(const std::string& name) {
  T data{};
  std::string error;
  if (!Engine::FromJson(DataFile(name), data, error)) LogUnreadable(name, error);
  return data;
}

}  // namespace Server
