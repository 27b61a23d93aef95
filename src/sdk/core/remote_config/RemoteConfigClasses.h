#pragma once
#include "engine/data/JsonValue.h"
#include "sdk/core/util/StaticRecord.h"

// One value that can be changed from afar. Its name is the key.
struct RemoteField {
  const char* Name;
  void* Value;
  void (*Read)(std::string_view text, void* into);  // throws when the text does not fit, and leaves it as it was
  Engine::JsonValue (*Write)(const void* from);
};

// What is known of one remote-setting class.
struct RemoteConfigClassRecord : StaticRecord {
  using StaticRecord::StaticRecord;
  std::vector<RemoteField> (*Fields)() = nullptr;
};

using RemoteConfigClasses = StaticRecords<RemoteConfigClassRecord>;
