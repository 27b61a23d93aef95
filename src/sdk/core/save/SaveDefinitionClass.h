#pragma once
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/util/StaticDefaults.h"

// Makes a class of described static members one that is saved; their initial values are the defaults. In its .cpp:
//
//   static const SaveDefinitionClass<TeamSaveData> saved(SaveFieldType::Synced);
//
// `Notes` beside the description name members that are kept otherwise ({"leaderboardFriends", Engine::Local}). A static
// `OnRestored()` runs after the player's data came from elsewhere.
template <class T>
struct SaveDefinitionClass {
  explicit SaveDefinitionClass(SaveFieldType fieldType = SaveFieldType::Local, std::string key = {},
                               std::string store = {}) {
    SaveClassRecord record(typeid(T));
    record.KeepDefaults = &StaticDefaults<T>::Keep;
    record.RestoreDefaults = &StaticDefaults<T>::Restore;
    record.Key = key.empty() ? record.Name : std::move(key);
    record.Store = std::move(store);
    record.FieldType = fieldType;
    record.Fields = &Engine::DescriptionOf<T>;
    if constexpr (requires { T::OnRestored(); }) record.OnRestored = [] { T::OnRestored(); };
    SaveClasses::Add(std::move(record));
  }
};
