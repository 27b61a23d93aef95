#pragma once
#include <cstdint>
#include <typeinfo>
#include <vector>

#include "engine/data/JsonOf.h"

namespace Engine {

class CopyMap;
struct RecordDescription;

// Type-erased operations on a value whose type is known only at run time.
struct ValueType {
  const std::type_info* Type;
  void (*Read)(const JsonValue& from, void* into, JsonReader& reader);     // may leave `into` partly read on error
  void (*Replace)(const JsonValue& from, void* into, JsonReader& reader);  // leaves `into` unchanged on error
  JsonValue (*Write)(const void* from, JsonWriter& writer);
  void (*Assign)(const void* from, void* to);
  void (*Detach)(void* copy, const CopyMap& map) = nullptr;  // makes a copy independent; null if not needed
  bool (*IsUnbound)(const void* value) = nullptr;            // only for references to objects and components

  void Copy(const void* from, void* to, const CopyMap& map) const {
    Assign(from, to);
    if (Detach) Detach(to, map);
  }
};

// Per-member options. A record lists the members that need them next to its description:
//
//   static constexpr Note Notes[] = {{"isForNewUser", "is_for_new_user", Required}, {"level", Local}};
enum NoteFlags : std::uint32_t {
  Required = 1,       // reading or writing the record fails if it is missing or null
  OmitIfNull = 2,     // not written while it is null
  Synced = 4,         // for saved members: also kept in the player's synced store
  Local = 8,          // for saved members: kept on this device only
  MayBeUnbound = 16,  // for a component's reference: a template may leave it unbound
  FirstOwnFlag = 32   // a registry may define its own flags from this bit on
};

// The options of one record member: its JSON name, its NoteFlags and a validator.
struct Note {
  // Validates a value before it is written and returns an error or null. An error ending in ": " gets the path
  // appended.
  using Test = const char* (*)(const JsonValue& value);

  constexpr Note(const char* member, const char* json, std::uint32_t flags = 0, Test check = nullptr)
      : Member(member), Json(json), Flags(flags), Check(check) {}
  constexpr Note(const char* member, std::uint32_t flags, Test check = nullptr) : Note(member, nullptr, flags, check) {}

  const char* Member;
  const char* Json;
  std::uint32_t Flags;
  Test Check;
};

// The run-time description of one record member.
struct RecordMember {
  const char* Name;
  const char* JsonName;
  const ValueType* Type;
  void* (*Address)(void* record);  // static members ignore the record
  bool IsStatic = false;
  std::uint32_t Flags = 0;
  Note::Test Check = nullptr;

  void* In(void* record = nullptr) const { return Address(record); }
  const void* In(const void* record) const { return Address(const_cast<void*>(record)); }
};

// A component method that a template can bind an event to by name.
struct RecordOperation {
  const char* Name;
  const std::type_info* Signature;  // void(int) for a method that takes an int
  void (*Call)();                   // type-erased; for example void (*)(Component&, const int&)
};

// The members of one record type, starting with those of its base classes.
struct RecordDescription {
  std::vector<RecordMember> Members;
  std::vector<RecordOperation> Operations;
  bool RefusesNull = false;  // reading fails if any member is null

  const RecordMember* Find(std::string_view jsonName, std::size_t expectedAt = 0) const;
  const RecordOperation* FindOperation(std::string_view name) const;
  void Apply(const Note& note);
};

void ReadRecord(const RecordDescription& description, void* record, const JsonValue& from, JsonReader& reader);
JsonValue WriteRecord(const RecordDescription& description, const void* record, JsonWriter& writer);
void CopyRecord(const RecordDescription& description, const void* from, void* to, const CopyMap& map);
void DetachRecord(const RecordDescription& description, void* copy, const CopyMap& map);

}  // namespace Engine
