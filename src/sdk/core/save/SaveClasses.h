#pragma once
#include "engine/data/RecordDescription.h"
#include "sdk/core/util/StaticRecord.h"

enum class SaveFieldType { Local, Synced };  // stored per device, or per player and synced

// For a synced member that each device fetches from the backend again and again: a newer copy of another device is no
// reason to load the game scene anew.
constexpr std::uint32_t Fetched = Engine::FirstOwnFlag;

// The registration of one save class.
struct SaveClassRecord : StaticRecord {
  using StaticRecord::StaticRecord;

  std::string Key;    // the name of its record
  std::string Store;  // a namespace for keys; empty for the default one
  SaveFieldType FieldType = SaveFieldType::Local;
  const Engine::RecordDescription& (*Fields)() = nullptr;
  void (*OnRestored)() = nullptr;

  std::string Place() const { return Store.empty() ? Key : Store + "/" + Key; }
  bool IsSynced(const Engine::RecordMember& field) const {
    if (field.Flags & Engine::Synced) return true;
    return FieldType == SaveFieldType::Synced && !(field.Flags & Engine::Local);
  }
};

using SaveClasses = StaticRecords<SaveClassRecord>;
