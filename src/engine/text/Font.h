#pragma once
#include <string>
#include <string_view>

#include "engine/data/JsonOf.h"

namespace Engine {

class FontFile;

// A handle to a font named in assets/text/fonts.json. Letters that its file lacks come from fallback fonts, so that
// emoji and names in any script can be shown.
class Font {
 public:
  Font();  // the game's default font
  static bool Exists(std::string_view name);
  // An unknown name logs an error and gives the default font.
  static Font Find(std::string_view name);

  const std::string& Name() const;
  Font Bold() const;  // returns this font if it has no bold variant
  const FontFile& File() const;
  const FontFile& FileFor(char32_t letter) const;
  bool operator==(const Font&) const = default;

 private:
  struct Entry;
  struct Table;
  explicit Font(const Entry* entry) : _entry(entry) {}

  const Entry* _entry;
};

// In JSON a font is its name.
template <>
struct JsonOf<Font> {
  static void Read(const JsonValue& from, Font& into, JsonReader& reader);
  static JsonValue Write(const Font& value, JsonWriter&) { return value.Name(); }
};

}  // namespace Engine
