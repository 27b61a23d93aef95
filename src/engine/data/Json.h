#pragma once
#include <string>
#include <string_view>

#include "engine/data/JsonValue.h"

namespace Engine {

struct ValueType;

// Defined in Record.h. To use a record type without that header, instantiate it in one .cpp: ENGINE_RECORD(LevelJson);
template <class T>
const ValueType& ValueTypeOf();

// `source` names the text in log messages about non-fatal problems, such as a missing asset.
bool ReadValue(const ValueType& type, void* into, const JsonValue& from, std::string& error,
               std::string_view source = {});
bool ReadText(const ValueType& type, void* into, std::string_view text, std::string& error,
              std::string_view source = {});
JsonValue WriteValue(const ValueType& type, const void* from);
void CopyValue(const ValueType& type, const void* from, void* to);

// Deserializes a JSON text (ReadJson) or a parsed value (FromJson). A missing member keeps its default value. On
// failure `into` is unchanged and `error` is one line with the dotted path of the member. JSON null reads as an empty
// std::optional or std::shared_ptr.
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

// Serializes a value; WriteJson gives compact text. Throws JsonError if a required member is null or a check fails.
template <class T>
JsonValue ToJson(const T& value) {
  return WriteValue(ValueTypeOf<T>(), &value);
}
template <class T>
std::string WriteJson(const T& value) {
  return ToText(ToJson(value));
}

// Returns a copy that shares only assets with the original.
template <class T>
T DeepCopy(const T& value) {
  T copy{};
  CopyValue(ValueTypeOf<T>(), &value, &copy);
  return copy;
}

}  // namespace Engine
