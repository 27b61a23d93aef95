#pragma once
#include <string>
#include <string_view>

#include "engine/data/JsonValue.h"

namespace Engine {

struct ValueType;

// Defined in Record.h. A record that others read without that header is named once in a .cpp: ENGINE_RECORD(LevelJson);
template <class T>
const ValueType& ValueTypeOf();

// `source` names the text in what is logged without making it unreadable: an asset that is not there.
bool ReadValue(const ValueType& type, void* into, const JsonValue& from, std::string& error,
               std::string_view source = {});
bool ReadText(const ValueType& type, void* into, std::string_view text, std::string& error,
              std::string_view source = {});
JsonValue WriteValue(const ValueType& type, const void* from);
void CopyValue(const ValueType& type, const void* from, void* to);

// Reads a text, or a part of one that is parsed already. A missing member keeps the value its constructor gave it. When
// something is wrong `into` stays as it was, and `error` is one line with the dotted path of the member. The text
// "null" reads as "none" into a std::optional or a std::shared_ptr.
template <class T>
bool ReadJson(std::string_view text, T& into, std::string& error) {
  T made{};
  if (!ReadText(ValueTypeOf<T>(), &made, text, error)) return false;
  into = std::move(made);
  return true;
}
template <class T>
bool FromJson(const JsonValue& from, T& into, std::string& error) {
  T made{};
  if (!ReadValue(ValueTypeOf<T>(), &made, from, error)) return false;
  into = std::move(made);
  return true;
}

// Compact text. Throws JsonError when a required member is null or a check fails.
template <class T>
JsonValue ToJson(const T& value) {
  return WriteValue(ValueTypeOf<T>(), &value);
}
template <class T>
std::string WriteJson(const T& value) {
  return ToText(ToJson(value));
}

// A copy that shares nothing with the original but assets.
template <class T>
T DeepCopy(const T& value) {
  T copy{};
  CopyValue(ValueTypeOf<T>(), &value, &copy);
  return copy;
}

}  // namespace Engine
