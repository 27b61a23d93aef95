#pragma once
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/util/StaticDefaults.h"

// Registers a class of described static members as a save class. Their initial values are the defaults. In the class's
// .cpp:
//
//   static const SaveDefinitionClass<TeamSaveData> saved(SaveFieldType::Synced);
//
// The class's `Notes` can override the storage of single members ({"leaderboardFriends", Engine::Local}). A static
// `OnRestored()` runs after the player's data was restored from another device.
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
