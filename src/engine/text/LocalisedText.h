#pragma once
#include <string>

#include "engine/data/JsonOf.h"

namespace Engine {

// A field that holds a term and reads as its text in the language of the moment.
struct LocalisedText {
  std::string term;

  const std::string& Text() const;  // empty without a term
  operator const std::string&() const { return Text(); }
  bool operator==(const LocalisedText&) const = default;
};

template <>
struct JsonOf<LocalisedText> {
  static void Read(const JsonValue& from, LocalisedText& into, JsonReader& reader);
  static JsonValue Write(const LocalisedText& value, JsonWriter&) { return value.term; }
};

}  // namespace Engine
