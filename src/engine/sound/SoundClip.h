#pragma once
#include <compare>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/JsonOf.h"

namespace Engine {

// A handle to a sound file that the build generated, found by name. Copies refer to the same clip. An empty handle
// converts to false and plays nothing.
class SoundClip {
 public:
  SoundClip() = default;
  SoundClip(std::nullptr_t) {}

  // An unknown name gives an empty clip and one log line.
  static SoundClip Find(std::string_view name);
  static bool Exists(std::string_view name);
  static std::vector<std::string> Names();

  explicit operator bool() const { return _entry != nullptr; }
  friend bool operator==(const SoundClip&, const SoundClip&) = default;
  friend auto operator<=>(const SoundClip& a, const SoundClip& b) { return a.Name() <=> b.Name(); }

  const std::string& Name() const;
  double Length() const;  // in seconds

 private:
  friend class SoundOutput;
  struct Entry;
  struct Table;
  explicit SoundClip(const Entry* entry) : _entry(entry) {}
  const Entry* _entry = nullptr;
};

// In JSON a clip is its name.
template <>
struct JsonOf<SoundClip> {
  static void Read(const JsonValue& from, SoundClip& into, JsonReader& reader);
  static JsonValue Write(const SoundClip& value, JsonWriter& writer);
};

}  // namespace Engine
