/*
 * Connects JSON values and text to types known only through a ValueType, so the templates of the
 * header can pass plain addresses. Reading turns exceptions into false and an error line; writing
 * and copying let them through.
 */
#include "engine/data/Json.h"

#include "engine/data/RecordDescription.h"
#include "engine/objects/Object.h"

namespace Engine {

bool ReadValue(const ValueType& type, void* into, const JsonValue& from, std::string& error, std::string_view source) {
  JsonReader reader;
  reader.Source = source;
  try {
    type.Read(from, into, reader);
    return true;
  } catch (const std::exception& wrong) {
    error = wrong.what();
    return false;
  }
}

bool ReadText(const ValueType& type, void* into, std::string_view text, std::string& error, std::string_view source) {
  JsonValue value;
  // The && stops at the first failure, so `error` comes from the step that failed.
  return ParseJson(text, value, error) && ReadValue(type, into, value, error, source);
}

JsonValue WriteValue(const ValueType& type, const void* from) {
  JsonWriter writer;
  return type.Write(from, writer);
}

void CopyValue(const ValueType& type, const void* from, void* to) { type.Copy(from, to, CopyMap()); }

}  // namespace Engine
