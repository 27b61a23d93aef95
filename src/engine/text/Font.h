#pragma once
#include <string>
#include <string_view>

#include "engine/data/JsonOf.h"

namespace Engine {

class FontFile;

// What a text is set in, by its name in assets/text/fonts.json. Letters that its own file lacks come from others, so
// that names in any script and emoji show something. Copies name the same font.
class Font {
 public:
  Font();  // that of the game
  static bool Exists(std::string_view name);
  // An unknown name gives the font of the game and one log line.
  static Font Find(std::string_view name);

  const std::string& Name() const;
  Font Bold() const;  // itself when it has no bolder companion
  const FontFile& File() const;
  const FontFile& FileFor(char32_t letter) const;
  bool operator==(const Font&) const = default;

 private:
  struct Entry;
  struct Table;
  explicit Font(const Entry* entry) : _entry(entry) {}

  const Entry* _entry;
};

// By its name.
template <>
struct JsonOf<Font> {
  static void Read(const JsonValue& from, Font& into, JsonReader& reader);
  static JsonValue Write(const Font& value, JsonWriter&) { return value.Name(); }
};

}  // namespace Engine
