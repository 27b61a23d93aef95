#pragma once
#include <string>

#include "engine/data/JsonOf.h"

namespace Engine {

// A field that holds a term and converts to its translation in the current language.
struct LocalisedText {
  std::string term;

  const std::string& Text() const;  // empty if the term is empty
  operator const std::string&() const { return Text(); }
  bool operator==(const LocalisedText&) const = default;
};

template <>
struct JsonOf<LocalisedText> {
  static void Read(const JsonValue& from, LocalisedText& into, JsonReader& reader);
  static JsonValue Write(const LocalisedText& value, JsonWriter&) { return value.term; }
};

}  // namespace Engine
