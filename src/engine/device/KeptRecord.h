#pragma once
#include <string>

#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/storage/Files.h"

namespace Engine {

// Reads a record from its own JSON file in the data folder. A damaged file is logged and treated as missing.
template <class T>
T ReadKept(const char* file) {
  T record;
  try {
    std::string error;
    const auto text = Files::Read(file);
    if (text && !ReadJson(*text, record, error)) Log::Error("{}: {}", file, error);
  } catch (const std::exception& error) {
    Log::Error(error.what());
  }
  return record;
}

template <class T>
void WriteKept(const char* file, const T& record) {
  try {
    Files::Write(file, WriteJson(record));
  } catch (const std::exception& error) {
    Log::Error(error.what());
  }
}

}  // namespace Engine
