// Reads the "rect" key of a template object. A distance from an edge of the parent anchors the rectangle to that edge.
// Values that are not given stay unchanged.
//
//   "rect": {"size": [300, 80]}                                       in the middle of the parent
//   "rect": {"top": 20, "right": 10, "width": 300, "height": 80}      in its upper right corner
//   "rect": {"left": 40, "right": 40, "bottom": 0, "height": 200}     as wide as the parent but for the margins
//   "rect": "fill"                                                    all of the parent
//   "rect": {"anchor": [0.5, 1], "pivot": [0.5, 1], "position": [0, -30], "size": [300, 80]}
#include "engine/assets/Templates.h"
#include "engine/canvas/RectTransform.h"
#include "engine/data/Record.h"

namespace Engine {

namespace {

// The JSON keys and the vector component of one axis.
struct Axis {
  const char *Low, *High, *Length;
  float Vec2::*Part;
};
constexpr Axis Axes[] = {{"left", "right", "width", &Vec2::x}, {"bottom", "top", "height", &Vec2::y}};
constexpr const char* OtherKeys[] = {"anchor", "anchorMin", "anchorMax", "pivot", "position", "size"};

bool IsKnown(std::string_view key) {
  for (const char* other : OtherKeys)
    if (key == other) return true;
  for (const Axis& axis : Axes)
    if (key == axis.Low || key == axis.High || key == axis.Length) return true;
  return false;
}

template <class T>
std::optional<T> ReadMember(const JsonValue& from, const char* key, JsonReader& reader) {
  const JsonValue* value = from.Find(key);
  if (!value) return std::nullopt;
  const JsonWalk::Step step(reader, key);
  T read{};
  JsonOf<T>::Read(*value, read, reader);
  return read;
}

void ReadRect(Object& object, const JsonValue& from, JsonReader& reader) {
  RectTransform& rect = RectTransform::Of(object);
  if (from.IsText() && *from.AsText() == "fill") return rect.Fill();
  if (!from.IsObject()) reader.Refuse(from, "a rectangle");
  for (const JsonMember& member : from.Object())
    if (!IsKnown(member.Name)) reader.Fail("unknown key " + member.Name);

  const auto anchor = ReadMember<Vec2>(from, "anchor", reader);
  const auto anchorMin = ReadMember<Vec2>(from, "anchorMin", reader),
             anchorMax = ReadMember<Vec2>(from, "anchorMax", reader);
  const auto pivot = ReadMember<Vec2>(from, "pivot", reader);
  const auto position = ReadMember<Vec2>(from, "position", reader), size = ReadMember<Vec2>(from, "size", reader);
  if (pivot) rect.SetPivot(*pivot);
  Vec2 min = anchorMin.value_or(anchor.value_or(rect.AnchorMin())),
       max = anchorMax.value_or(anchor.value_or(rect.AnchorMax()));
  Vec2 place = rect.AnchoredPosition(), delta = rect.SizeDelta();

  for (const Axis& axis : Axes) {
    const auto low = ReadMember<float>(from, axis.Low, reader), high = ReadMember<float>(from, axis.High, reader);
    const auto length = ReadMember<float>(from, axis.Length, reader);
    const bool wasStretched = rect.AnchorMin().*axis.Part != rect.AnchorMax().*axis.Part;
    float &from0 = min.*axis.Part, &to1 = max.*axis.Part, &at = place.*axis.Part, &more = delta.*axis.Part;
    if (!anchor && !anchorMin && !anchorMax && (low || high)) {
      from0 = low ? 0 : 1;
      to1 = high ? 1 : 0;
      if (wasStretched && !length && !size) {  // only one margin is given, so the rectangle stays stretched
        from0 = 0;
        to1 = 1;
      }
    }
    const float middle = rect.Pivot().*axis.Part;
    if (from0 != to1) {
      if (length || size) reader.Fail(std::string("is stretched, so it cannot have a ") + axis.Length);
      float offsetLow = wasStretched ? at - more * middle : 0, offsetHigh = wasStretched ? offsetLow + more : 0;
      offsetLow = low.value_or(offsetLow);
      if (high) offsetHigh = -*high;
      more = offsetHigh - offsetLow;
      at = offsetLow + more * middle;
      continue;
    }
    if (length || size) more = length ? *length : (*size).*axis.Part;
    if (position) at = (*position).*axis.Part;
    if (low) at = *low + more * middle;
    if (high) at = -*high - more * (1 - middle);
  }
  rect.SetAnchors(min, max);
  rect.SetSizeDelta(delta);
  rect.SetAnchoredPosition(place);
}

const RegisterObjectKey rectKey("rect", ReadRect);

}  // namespace

}  // namespace Engine
