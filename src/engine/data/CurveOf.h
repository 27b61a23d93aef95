#pragma once
#include "engine/data/JsonOf.h"
#include "engine/tween/Ease.h"

namespace Engine {

// A curve in JSON is a name: "linear", "easeIn" (t²), "easeOut", "easeInOut", "pop" (overshoots) or "settle"
// (overshoots a little). It can also be a list of keys:
//   [0, 1]            time and value, smooth through its neighbours
//   [0, 1, 2]         with a slope
//   [0, 1, 2, "hold"] with slopes before and after; "hold" keeps the value up to the next key
template <>
struct JsonOf<Curve> {
  static void Read(const JsonValue& from, Curve& into, JsonReader& reader);
  static JsonValue Write(const Curve& value, JsonWriter& writer);
};

// An ease in JSON is a name such as "outBack", or a curve.
template <>
struct JsonOf<Ease> {
  static void Read(const JsonValue& from, Ease& into, JsonReader& reader);
  static JsonValue Write(const Ease& value, JsonWriter& writer);
};

}  // namespace Engine
