/*
 * Chooses the conversion of a config field by its C++ type while compiling. ReadInto takes text to
 * a field, using Read for single values and ReadItem for list entries, and consults RemoteRange
 * before it stores anything. Write goes the other way.
 */
#pragma once
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Text.h"
#include "engine/data/EnumWords.h"
#include "engine/data/JsonValue.h"
#include "sdk/core/remote_config/RemoteRange.h"

// Converts remote config values from and to text; lists are comma-separated. Reading throws on invalid text.
namespace RemoteValue {

bool ReadBool(std::string_view text);
std::int64_t ReadInteger(std::string_view text, std::int64_t least, std::int64_t most);
double ReadReal(std::string_view text, double most);
std::int64_t ReadEnum(std::string_view text, Engine::EnumWordList names);
std::string WithoutSpaces(std::string_view text);

// The order of the branches counts: bool is an integral type as well, so it must be caught before
// the integers.
template <class T>
T Read(std::string_view text) {
  if constexpr (std::is_same_v<T, bool>)
    return ReadBool(text);
  else if constexpr (std::is_enum_v<T>)
    return static_cast<T>(ReadEnum(text, Engine::EnumNames<T>()));
  else if constexpr (std::is_integral_v<T>)
    return static_cast<T>(ReadInteger(text, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
  else if constexpr (std::is_floating_point_v<T>)
    return static_cast<T>(ReadReal(text, std::numeric_limits<T>::max()));
  else
    return std::string(text);
}

// Text entries lose only their outer spaces, while numbers lose all: "1 000" is read as 1000. A
// bool entry must be a whole number, of which only 1 is true, so "true" throws here although
// ReadBool takes it.
template <class Item>
Item ReadItem(std::string_view text) {
  if constexpr (std::is_same_v<Item, std::string>)
    return std::string(Engine::Trim(text));
  else if constexpr (std::is_same_v<Item, bool>)
    return Read<int>(WithoutSpaces(text)) == 1;
  else
    return Read<Item>(WithoutSpaces(text));
}

template <class T>
constexpr bool IsList = false;
template <class Item>
constexpr bool IsList<std::vector<Item>> = true;

// `into` must point to a T, and its address is also the key of its range. The assignment comes
// last, so a text that throws leaves the old value whole. For a vector of int, "1, 2,3" gives 1, 2
// and 3, and one entry out of range rejects the entire list.
template <class T>
void ReadInto(std::string_view text, void* into) {
  if constexpr (IsList<T>) {
    T list;
    if (!text.empty())
      for (const std::string_view item : Engine::Split(text, ','))
        list.push_back(ReadItem<typename T::value_type>(item));
    if constexpr (std::is_same_v<T, std::vector<int>>)
      for (const int item : list) RemoteRange::Check(into, item);
    *static_cast<T*>(into) = std::move(list);
  } else {
    T value = Read<T>(text);
    // Only the types that RemoteRange has constructors for are checked.
    if constexpr (std::is_same_v<T, int> || std::is_same_v<T, float>) RemoteRange::Check(into, value);
    *static_cast<T*>(into) = std::move(value);
  }
}

// Converts a value for the remote config service. Floats and lists become text.
template <class T>
Engine::JsonValue Write(const void* from) {
  const T& value = *static_cast<const T*>(from);
  if constexpr (IsList<T>) {
    std::string text;
    for (std::size_t i = 0; i < value.size(); ++i) {
      if (i) text += ',';
      // Flags are written as ReadItem expects them: true and false become "1,0".
      if constexpr (std::is_same_v<T, std::vector<bool>>)
        text += value[i] ? '1' : '0';
      else
        text += Engine::ToText(value[i]);
    }
    return text;
  } else if constexpr (std::is_enum_v<T>) {
    return static_cast<std::int64_t>(value);
  } else if constexpr (std::is_same_v<T, float>) {
    // Widened to a double, 0.1f would become 0.10000000149.
    return Engine::ToText(value);
  } else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    return static_cast<std::int64_t>(value);
  } else {
    return value;
  }
}

}  // namespace RemoteValue
