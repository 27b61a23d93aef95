#pragma once
#include <functional>
#include <memory>

#include "engine/data/Json.h"

// For a member that is so long that serializing it takes many milliseconds. It is not saved with its class, not even
// when the game is left, but only by SaveApart.
constexpr std::uint32_t SavedApart = Engine::FirstOwnFlag;

void SaveApart(std::type_index type, const char* member, std::function<std::string()> write);

// Serializes a copy of the value on another thread and then saves it. A crash in between keeps the value saved before.
template <class T, class Value>
void SaveApart(const char* member, const Value& value) {
  SaveApart(typeid(T), member, [copy = std::make_shared<const Value>(value)] { return Engine::WriteJson(*copy); });
}
