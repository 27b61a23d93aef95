#pragma once
#include <string_view>

#include "engine/data/JsonOf.h"
#include "engine/tween/Tween.h"

namespace Engine {

// A tween type that templates can name, such as "Scale" or "MoveLocalY". Other modules register their own:
//
//   const TweenKind::Add fade("Fade", [](Object& object, const TweenValue& to, float seconds) {
//     return Tweens::Fade(*object.Get<CanvasGroup>(), to.As<float>(), seconds);
//   });
class TweenKind {
 public:
  using Maker = Tween (*)(Object& object, const TweenValue& to, float seconds);
  struct Add {
    Add(std::string_view name, Maker make);
  };

  TweenKind() = default;
  static TweenKind Find(std::string_view name);  // empty if there is no such kind

  explicit operator bool() const { return _make != nullptr; }
  std::string_view Name() const { return _name; }
  Tween Make(Object& object, const TweenValue& to, float seconds) const { return _make(object, to, seconds); }

 private:
  TweenKind(std::string_view name, Maker make) : _name(name), _make(make) {}

  std::string_view _name;
  Maker _make = nullptr;
};

template <>
struct JsonOf<TweenKind> {
  static void Read(const JsonValue& from, TweenKind& into, JsonReader& reader);
  static JsonValue Write(const TweenKind& value, JsonWriter& writer);
};

// A number, a list of two to four numbers, or a colour as "#ffcc00".
template <>
struct JsonOf<TweenValue> {
  static void Read(const JsonValue& from, TweenValue& into, JsonReader& reader);
  static JsonValue Write(const TweenValue& value, JsonWriter& writer);
};

}  // namespace Engine
