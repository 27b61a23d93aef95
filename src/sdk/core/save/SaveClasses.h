#pragma once
#include "engine/data/RecordDescription.h"
#include "sdk/core/util/StaticRecord.h"

enum class SaveFieldType { Local, Synced };  // on this device only, or in the player's own store

// What is known of one save class.
struct SaveClassRecord : StaticRecord {
  using StaticRecord::StaticRecord;

  std::string Key;    // names its record
  std::string Store;  // records of different stores do not meet; empty: the default one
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
