#pragma once
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/util/StaticDefaults.h"

// Checks while compiling that a save class has one rule for each member that is synced. See MergeRule.
template <class T>
struct CheckedFieldType {
  SaveFieldType Type;

  consteval CheckedFieldType(SaveFieldType type) : Type(type) {
    using namespace boost::describe;
    [&]<template <class...> class L, class... D>(L<D...>) {
      (Check(D::name), ...);
    }(describe_members<T, mod_any_access | mod_static | mod_inherited>());
  }

 private:
  consteval void Check(std::string_view member) const {
    std::uint32_t flags = 0;
    if constexpr (requires { T::Notes; })
      for (const Engine::Note& note : T::Notes)
        if (note.Member == member) flags |= note.Flags;
    int rules = 0;
    if constexpr (requires { T::Merging; })
      for (const MergeRule& rule : T::Merging) rules += rule.Names(member);
    if (rules != (IsSynced(Type, flags) ? 1 : 0)) throw "Each synced member needs one rule in `Merging`, others none";
  }
};

// Registers a class of described static members as a save class. Their initial values are the defaults. In the class's
// .cpp:
//
//   static const SaveDefinitionClass<TeamSaveData> saved(SaveFieldType::Synced);
//
// The class's `Notes` can keep single members on the device ({"leaderboardFriends", Engine::Local}). A static
// `OnRestored()` runs after the player's data was restored from another device.
template <class T>
struct SaveDefinitionClass {
  explicit SaveDefinitionClass(CheckedFieldType<T> fieldType = SaveFieldType::Local, std::string key = {},
                               std::string store = {}) {
    SaveClassRecord record(typeid(T));
    record.KeepDefaults = &StaticDefaults<T>::Keep;
    record.RestoreDefaults = &StaticDefaults<T>::Restore;
    record.Key = key.empty() ? record.Name : std::move(key);
    record.Store = std::move(store);
    record.FieldType = fieldType.Type;
    if constexpr (requires { T::Merging; }) record.Merging = T::Merging;
    record.Fields = &Engine::DescriptionOf<T>;
    if constexpr (requires { T::OnRestored(); }) record.OnRestored = [] { T::OnRestored(); };
    SaveClasses::Add(std::move(record));
  }
};
