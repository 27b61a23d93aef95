#pragma once
#include <algorithm>
#include <span>

#include "engine/data/RecordDescription.h"
#include "sdk/core/save/MergeRule.h"
#include "sdk/core/util/StaticRecord.h"

enum class SaveFieldType {
  Local,     // stored per device
  Synced,    // stored per player and synced
  OfServer,  // likewise, but each server that the player visits has its own, such as his team and his ranks there
};

// The notes of a member can override the type of its class.
constexpr bool IsSynced(SaveFieldType ofClass, std::uint32_t noteFlags) {
  return (noteFlags & Engine::Synced) || (ofClass != SaveFieldType::Local && !(noteFlags & Engine::Local));
}

// The registration of one save class.
struct SaveClassRecord : StaticRecord {
  using StaticRecord::StaticRecord;

  std::string Key;    // the name of its record
  std::string Store;  // a namespace for keys; empty for the default one
  SaveFieldType FieldType = SaveFieldType::Local;
  std::span<const MergeRule> Merging;
  const Engine::RecordDescription& (*Fields)() = nullptr;
  void (*OnRestored)() = nullptr;

  std::string Place() const { return Store.empty() ? Key : Store + "/" + Key; }
  bool IsSynced(const Engine::RecordMember& field) const { return ::IsSynced(FieldType, field.Flags); }
  bool IsOfServer() const { return FieldType == SaveFieldType::OfServer; }
  bool IsWithPlayer(const Engine::RecordMember& field) const { return IsOfServer() || IsSynced(field); }
  // The rule of a member that is synced.
  const MergeRule& RuleOf(const Engine::RecordMember& field) const {
    return *std::ranges::find_if(Merging, [&field](const MergeRule& rule) { return rule.Names(field.Name); });
  }
};

using SaveClasses = StaticRecords<SaveClassRecord>;
