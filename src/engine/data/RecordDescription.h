#pragma once
#include <cstdint>
#include <typeinfo>
#include <vector>

#include "engine/data/JsonOf.h"

namespace Engine {

class CopyMap;
struct RecordDescription;

// What can be done with a value whose type is known only at run time.
struct ValueType {
  const std::type_info* Type;
  void (*Read)(const JsonValue& from, void* into, JsonReader& reader);     // an error leaves it half read
  void (*Replace)(const JsonValue& from, void* into, JsonReader& reader);  // an error leaves it as it was
  JsonValue (*Write)(const void* from, JsonWriter& writer);
  void (*Assign)(const void* from, void* to);
  void (*Detach)(void* copy, const CopyMap& map) = nullptr;  // makes a copy independent; none: it is already
  bool (*IsUnbound)(const void* value) = nullptr;            // only for references to objects and components

  void Copy(const void* from, void* to, const CopyMap& map) const {
    Assign(from, to);
    if (Detach) Detach(to, map);
  }
};

// What a member's name cannot say. A record lists its exceptions beside its description:
//
//   static constexpr Note Notes[] = {{"isForNewUser", "is_for_new_user", Required}, {"level", Local}};
enum NoteFlags : std::uint32_t {
  Required = 1,       // missing or null: the whole record fails, both ways
  LeftOut = 2,        // not written while it is null
  Synced = 4,         // of saved members: also in the player's own store
  Local = 8,          // of saved members: on this device only
  MayBeUnbound = 16,  // of a component's reference: a template may leave it unbound
  FirstOwnFlag = 32   // from here on a registry may use flags of its own
};

struct Note {
  // Gives the error for a value that must not be written, or none. One that ends in ": " gets the path behind it.
  using Test = const char* (*)(const JsonValue& value);

  constexpr Note(const char* member, const char* json, std::uint32_t flags = 0, Test check = nullptr)
      : Member(member), Json(json), Flags(flags), Check(check) {}
  constexpr Note(const char* member, std::uint32_t flags, Test check = nullptr) : Note(member, nullptr, flags, check) {}

  const char* Member;
  const char* Json;
  std::uint32_t Flags;
  Test Check;
};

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

// A method of a component that events can be bound to by its name.
struct RecordOperation {
  const char* Name;
  const std::type_info* Signature;  // void(int) for what takes a number
  void (*Call)();                   // in truth void (*)(Component&, const int&)
};

// The members of one record type, those of its bases first.
struct RecordDescription {
  std::vector<RecordMember> Members;
  std::vector<RecordOperation> Operations;
  bool RefusesNull = false;  // a member that is null makes the record unreadable

  const RecordMember* Find(std::string_view jsonName, std::size_t expectedAt = 0) const;
  const RecordOperation* FindOperation(std::string_view name) const;
  void Apply(const Note& note);
};

void ReadRecord(const RecordDescription& description, void* record, const JsonValue& from, JsonReader& reader);
JsonValue WriteRecord(const RecordDescription& description, const void* record, JsonWriter& writer);
void CopyRecord(const RecordDescription& description, const void* from, void* to, const CopyMap& map);
void DetachRecord(const RecordDescription& description, void* copy, const CopyMap& map);

}  // namespace Engine
