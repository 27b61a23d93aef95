/*
 * Reads curves and eases from JSON and writes them back. Keys are read in two passes: ReadKey
 * leaves NaN for each slope that is not given, and SmoothOut replaces it once the neighbours are
 * known. Curves are written as lists of keys, even if they were read from a name.
 */
#include "engine/data/CurveOf.h"

#include <limits>

#include "engine/data/Record.h"

namespace Engine {

namespace {
constexpr float Hold = std::numeric_limits<float>::infinity();
constexpr float Smooth = std::numeric_limits<float>::quiet_NaN();  // a placeholder until the neighbouring keys are read

const Curve* Named(std::string_view name) {
  // The table is static because the caller gets a pointer into it.
  static const std::pair<std::string_view, Curve> curves[] = {
      {"linear", Curve::Linear()},
      {"easeIn", Curve({{0, 0, 0, 0}, {1, 1, 2, 2}})},
      {"easeOut", Curve({{0, 0, 2, 2}, {1, 1, 0, 0}})},
      {"easeInOut", Curve::EaseInOut()},
      {"pop", Curve({{0, 0, 3, 3}, {0.6f, 1.15f, 0, 0}, {1, 1, 0, 0}})},
      {"settle", Curve({{0, 0, 2.5f, 2.5f}, {0.7f, 1.05f, 0, 0}, {1, 1, 0, 0}})},
  };
  for (const auto& [known, curve] : curves)
    if (known == name) return &curve;
  return nullptr;
}

// Fills in missing slopes: 0 at both ends and at peaks, otherwise the slope of the line between the neighbours.
void SmoothOut(std::vector<Curve::Key>& keys) {
  const auto slope = [&keys](std::size_t a, std::size_t b) {
    const float span = keys[b].Time - keys[a].Time;
    // Two keys may share a time, which makes a jump; the check avoids a division by zero there.
    return span > 0 ? (keys[b].Value - keys[a].Value) / span : 0;
  };
  for (std::size_t i = 0; i < keys.size(); ++i) {
    // The curve passes through a key if it rises or falls on both sides. For the values 0, 1, 4 at
    // the times 0, 1, 2 the slopes are 1 and 3, so the middle key gets 4 / 2 = 2. For 0, 1, 0 the
    // product is negative, and the peak gets 0.
    const bool isPassed = i > 0 && i + 1 < keys.size() && slope(i - 1, i) * slope(i, i + 1) > 0;
    const float smooth = isPassed ? slope(i - 1, i + 1) : 0;
    // Only NaN is replaced, so given slopes and the infinite "hold" survive.
    if (std::isnan(keys[i].In)) keys[i].In = smooth;
    if (std::isnan(keys[i].Out)) keys[i].Out = smooth;
  }
}

float ReadSlope(const JsonValue& from, std::size_t index, JsonReader& reader) {
  const JsonWalk::Step step(reader, index);
  if (from.Items()[index] == JsonValue("hold")) return Hold;
  float slope = Smooth;
  JsonOf<float>::Read(from.Items()[index], slope, reader);
  return slope;
}

Curve::Key ReadKey(const JsonValue& from, JsonReader& reader) {
  if (!from.IsList() || from.Size() < 2 || from.Size() > 4) reader.Refuse(from, "[time, value] with up to two slopes");
  Curve::Key key;
  key.Time = static_cast<float>(ReadReal(from.Items()[0], reader, std::numeric_limits<float>::max()));
  key.Value = static_cast<float>(ReadReal(from.Items()[1], reader, std::numeric_limits<float>::max()));
  key.In = from.Size() > 2 ? ReadSlope(from, 2, reader) : Smooth;
  // A single slope counts for both sides. If none is given, this copies the NaN, and SmoothOut
  // fills in both.
  key.Out = from.Size() > 3 ? ReadSlope(from, 3, reader) : key.In;
  return key;
}

// An infinite slope has no JSON number, so it goes back to the word it was read from.
JsonValue WriteSlope(float slope) { return std::isfinite(slope) ? JsonValue(ShortestDouble(slope)) : "hold"; }
}  // namespace

void JsonOf<Curve>::Read(const JsonValue& from, Curve& into, JsonReader& reader) {
  if (from.IsNull()) {
    into = {};
    return;
  }
  if (const std::string* name = from.AsText()) {
    const Curve* named = Named(*name);
    if (!named) reader.Refuse(from, "a curve");
    into = *named;
    return;
  }
  if (!from.IsList()) reader.Refuse(from, "a curve");
  std::vector<Curve::Key> keys;
  for (std::size_t i = 0; i < from.Size(); ++i) {
    const JsonWalk::Step step(reader, i);
    keys.push_back(ReadKey(from.Items()[i], reader));
    // Equal times are allowed, only a step back is not.
    if (i > 0 && keys[i].Time < keys[i - 1].Time) reader.Fail("comes before the key in front of it");
  }
  SmoothOut(keys);
  into = Curve(std::move(keys));
}

JsonValue JsonOf<Curve>::Write(const Curve& value, JsonWriter&) {
  JsonValue keys = JsonValue::EmptyList();
  for (const Curve::Key& key : value.Keys())
    keys.Append(
        JsonValue::List{ShortestDouble(key.Time), ShortestDouble(key.Value), WriteSlope(key.In), WriteSlope(key.Out)});
  return keys;
}

void JsonOf<Ease>::Read(const JsonValue& from, Ease& into, JsonReader& reader) {
  // Null keeps the ease that is already there, whereas a null curve is reset to an empty one.
  if (from.IsNull()) return;
  // Ease names are tried first; any other text must be the name of a curve.
  if (from.IsText() && Ease::Read(*from.AsText(), into)) return;
  Curve curve;
  JsonOf<Curve>::Read(from, curve, reader);
  into = Ease(std::move(curve));
}

JsonValue JsonOf<Ease>::Write(const Ease& value, JsonWriter& writer) {
  if (value.GetName() == Ease::Curved) return JsonOf<Curve>::Write(value.GetCurve(), writer);
  return Ease::NameOf(value.GetName());
}

}  // namespace Engine
