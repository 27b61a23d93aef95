#pragma once
#include <string>

#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/storage/CheckedFile.h"

namespace Engine {

// Reads a record from its own JSON file in the data folder. If the copy of a damaged file is damaged too, that is
// logged and the record is new.
template <class T>
T ReadKept(const char* file) {
  T record;
  try {
    std::string error;
    const auto text = CheckedFile::Read(file);
    if (text && !ReadJson(*text, record, error)) Log::Error("{}: {}", file, error);
  } catch (const std::exception& error) {
    Log::Error(error.what());
  }
  return record;
}

// Returns whether the record is on disk. An error is logged.
template <class T>
bool WriteKept(const char* file, const T& record) {
  try {
    CheckedFile::Write(file, WriteJson(record));
    return true;
  } catch (const std::exception& error) {
    Log::Error(error.what());
    return false;
  }
}

}  // namespace Engine
