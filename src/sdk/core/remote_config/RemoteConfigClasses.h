#pragma once
#include "engine/data/JsonValue.h"
#include "sdk/core/util/StaticRecord.h"

// One field that remote config can override. Its name is the key.
struct RemoteField {
  const char* Name;
  void* Value;
  void (*Read)(std::string_view text, void* into);  // throws on invalid text, leaving the value unchanged
  Engine::JsonValue (*Write)(const void* from);
};

// The registration of one remote config class.
struct RemoteConfigClassRecord : StaticRecord {
  using StaticRecord::StaticRecord;
  std::vector<RemoteField> (*Fields)() = nullptr;
};

using RemoteConfigClasses = StaticRecords<RemoteConfigClassRecord>;
