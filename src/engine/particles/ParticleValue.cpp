/*
 * Evaluates gradients and the numbers and colours that vary per particle, and converts them from
 * and to JSON. The JSON has no field for the kind: the readers infer it from the shape of the
 * value, and the writers choose a shape for each kind. Numbers rest on a low, a high and a curve,
 * whereas colours of every kind are stored as the keys of a Gradient. Constant colours and colours
 * over time therefore go through the Gradient reader and writer, and the other two kinds use the
 * keys as a plain list.
 */
#include "engine/particles/ParticleValue.h"

#include "engine/data/Record.h"
#include "engine/draw/Mesh.h"

namespace Engine {

// Needs keys in ascending time, which the JSON reader enforces. Times outside the keys take the
// nearest end colour, and an empty gradient is white.
Color Gradient::At(float time) const {
  if (_keys.empty()) return Color::White;
  std::size_t next = 0;
  while (next < _keys.size() && _keys[next].Time <= time) ++next;
  if (next == 0) return _keys.front().Tint;
  if (next == _keys.size()) return _keys.back().Tint;
  // Here a.Time <= time < b.Time, so the divisor is positive even if several keys share a time.
  // With keys at 0 and 2, a time of 0.5 gives the factor 0.25.
  const Key &a = _keys[next - 1], &b = _keys[next];
  return Lerp(a.Tint, b.Tint, (time - a.Time) / (b.Time - a.Time));
}

// The low end is scaled before the high end is overwritten, because it needs the old ratio: 1 to 3
// set to 6 becomes 2 to 6. A high end of 0 has no ratio, so both ends become the multiplier.
void ParticleValue::SetMultiplier(float multiplier) {
  _low = _high == 0 ? multiplier : _low * (multiplier / _high);
  _high = multiplier;
}

Color ParticleColor::At(float time, float random) const {
  // The two colours of a range are keys at 0 and 1, so the random number can stand in for the
  // time.
  if (_kind != Kind::OneOf) return _colors.At(_kind == Kind::Between ? random : time);
  const auto& all = _colors.Keys();
  // A random number of exactly 1 would index one past the end, hence the limit. With four colours,
  // 0.6 gives 2.4 and picks index 2. The reader makes this kind only from a list with at least one
  // text.
  return all[std::min(all.size() - 1, static_cast<std::size_t>(random * static_cast<float>(all.size())))].Tint;
}

void JsonOf<Gradient>::Read(const JsonValue& from, Gradient& into, JsonReader& reader) {
  into = {};
  if (from.IsNull()) return;
  // Anything but a list of lists is left to the colour reader, including a plain list of numbers.
  if (!from.IsList() || from.Size() == 0 || !from.Items()[0].IsList()) {
    Color color;
    JsonOf<Color>::Read(from, color, reader);
    into = color;
    return;
  }
  std::vector<Gradient::Key> keys;
  for (std::size_t i = 0; i < from.Size(); ++i) {
    const JsonWalk::Step step(reader, i);
    const JsonValue& item = from.Items()[i];
    if (!item.IsList() || item.Size() != 2) reader.Refuse(item, "[time, colour]");
    Gradient::Key key{};
    JsonOf<float>::Read(item.Items()[0], key.Time, reader);
    JsonOf<Color>::Read(item.Items()[1], key.Tint, reader);
    // Equal times are accepted and make a sudden change, since At then uses the later of the two
    // keys.
    if (i > 0 && key.Time < keys.back().Time) reader.Fail("comes before the key in front of it");
    keys.push_back(key);
  }
  into = Gradient(std::move(keys));
}

JsonValue JsonOf<Gradient>::Write(const Gradient& value, JsonWriter& writer) {
  if (value.IsEmpty()) return {};
  // The time of a single key is dropped, which loses nothing because At ignores it.
  if (value.Keys().size() == 1) return JsonOf<Color>::Write(value.Keys()[0].Tint, writer);
  JsonValue keys = JsonValue::EmptyList();
  for (const Gradient::Key& key : value.Keys())
    keys.Append(JsonValue::List{ShortestDouble(key.Time), JsonOf<Color>::Write(key.Tint, writer)});
  return keys;
}

void JsonOf<ParticleValue>::Read(const JsonValue& from, ParticleValue& into, JsonReader& reader) {
  Curve curve;
  if (from.IsNull()) {
    into = {};
  } else if (from.IsObject()) {
    float times = 1;
    if (const JsonValue* given = from.Find("times")) JsonOf<float>::Read(*given, times, reader);
    const JsonValue* given = from.Find("curve");
    if (!given) reader.Fail("lacks its curve");
    JsonOf<Curve>::Read(*given, curve, reader);
    // The factor is stored as the high end, which At multiplies the curve by.
    into = ParticleValue(curve, times);
  } else if (from.IsText() || (from.IsList() && from.Size() > 0 && from.Items()[0].IsList())) {
    JsonOf<Curve>::Read(from, curve, reader);
    into = curve;
  } else if (from.IsList()) {
    if (from.Size() != 2) reader.Refuse(from, "two numbers");
    float low = 0, high = 0;
    JsonOf<float>::Read(from.Items()[0], low, reader);
    JsonOf<float>::Read(from.Items()[1], high, reader);
    // Two equal numbers become a constant, because GetKind compares the ends.
    into = {low, high};
  } else {
    float constant = 0;
    JsonOf<float>::Read(from, constant, reader);
    into = constant;
  }
}

JsonValue JsonOf<ParticleValue>::Write(const ParticleValue& value, JsonWriter& writer) {
  switch (value.GetKind()) {
    case ParticleValue::Kind::Constant: return ShortestDouble(value.High());
    case ParticleValue::Kind::Between:
      return JsonValue::List{ShortestDouble(value.Low()), ShortestDouble(value.High())};
    default:
      return JsonValue::Members{{"curve", JsonOf<Curve>::Write(value.GetCurve(), writer)},
                                {"times", ShortestDouble(value.High())}};
  }
}

void JsonOf<ParticleColor>::Read(const JsonValue& from, ParticleColor& into, JsonReader& reader) {
  // Points to the list under "oneOf", to the value itself if that is a list, or to nothing.
  // Comparing it with &from later tells a range from a choice.
  const JsonValue* list = from.IsObject() ? from.Find("oneOf") : from.IsList() ? &from : nullptr;
  const bool isOfTexts = list && list->IsList() && list->Size() > 0 && list->Items()[0].IsText();
  Gradient colors;
  if (!isOfTexts) {
    JsonOf<Gradient>::Read(from, colors, reader);
    // A list with one key counts as a constant, as it cannot change over time.
    const auto kind = colors.Keys().size() > 1 ? ParticleColor::Kind::OverTime : ParticleColor::Kind::Constant;
    into = ParticleColor(kind, std::move(colors));
    return;
  }
  if (list == &from && list->Size() != 2) reader.Refuse(from, "two colours");
  std::vector<Gradient::Key> keys;
  for (std::size_t i = 0; i < list->Size(); ++i) {
    const JsonWalk::Step step(reader, i);
    // The index serves as the key's time. This puts a range at 0 and 1, as At expects, and has no
    // effect on a choice.
    keys.push_back({static_cast<float>(i), Color()});
    JsonOf<Color>::Read(list->Items()[i], keys.back().Tint, reader);
  }
  into = ParticleColor(list == &from ? ParticleColor::Kind::Between : ParticleColor::Kind::OneOf, std::move(keys));
}

JsonValue JsonOf<ParticleColor>::Write(const ParticleColor& value, JsonWriter& writer) {
  if (value.GetKind() == ParticleColor::Kind::Constant || value.GetKind() == ParticleColor::Kind::OverTime)
    return JsonOf<Gradient>::Write(value.GetColors(), writer);
  // Colours are written as strings, because a list of numbers would be read back as something else.
  JsonValue list = JsonValue::EmptyList();
  for (const Gradient::Key& key : value.GetColors().Keys()) {
    const PackedColor c = key.Tint;
    std::string text = "#";
    // Keeps the high byte of each 16-bit channel and writes it as two hex digits, so 0xABCD
    // becomes "ab". The low byte is lost.
    for (const int part : {c.r >> 8, c.g >> 8, c.b >> 8, c.a >> 8})
      for (const int digit : {part >> 4, part & 15}) text += "0123456789abcdef"[digit];
    list.Append(std::move(text));
  }
  return value.GetKind() == ParticleColor::Kind::Between ? list : JsonValue::Members{{"oneOf", std::move(list)}};
}

}  // namespace Engine
