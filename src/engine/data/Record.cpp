/*
 * Converts JSON to and from the basic types: numbers, flags, texts, dates, enumerations, vectors
 * and colors. Readers call Refuse on a value that does not fit, which throws with the path kept by
 * the JsonReader. Vectors and colors share ReadParts, which finds the components and passes each
 * one to the reader of its number type.
 */
#include "engine/data/Record.h"

#include <charconv>

#include "engine/base/Format.h"
#include "engine/data/DateText.h"

namespace Engine {

namespace {
// The whole text must be a number: "12" is read, but "12 " and "+12" are not.
template <class Number>
bool FromText(std::string_view text, Number& number) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}

// An integer may also be given as a string.
bool AsWhole(const JsonValue& from, std::int64_t& number) {
  // A text that is not an integer ends here as false. Below, 3.0 passes because JsonValue stores
  // it as an integer, while 2.5 does not.
  if (const std::string* text = from.AsText()) return FromText(*text, number);
  const std::int64_t* whole = from.AsWhole();
  if (whole) number = *whole;
  return whole;
}

// `names` has one letter per component and at least `count` of them. Null and components left out
// do not reach `read`, so their targets keep their values.
void ReadParts(const JsonValue& from, JsonReader& reader, const char* names, std::size_t count,
               const std::function<void(std::size_t, const JsonValue&)>& read) {
  if (from.IsNull()) return;
  // A color list needs three parts, so alpha may be left out; other lists need two, so [1,2] is
  // enough for x, y and z. The minimum with `count` keeps the requirement from exceeding the
  // number of components.
  if (from.IsList() && from.Size() >= std::min<std::size_t>(count, names[0] == 'r' ? 3 : 2) && from.Size() <= count) {
    for (std::size_t i = 0; i < from.Size(); ++i) {
      const JsonWalk::Step step(reader, i);
      read(i, from.Items()[i]);
    }
  } else if (from.IsObject()) {
    for (std::size_t i = 0; i < count; ++i) {
      const std::string_view name(names + i, 1);
      const JsonWalk::Step step(reader, name);
      if (const JsonValue* part = from.Find(name)) read(i, *part);
    }
  } else {
    reader.Refuse(from, Format("an object or list of {}", std::string_view(names, count)));
  }
}

// Accepts #RRGGBB and #RRGGBBAA. It writes to `parts` only after the whole text has been checked,
// so on false the caller can try another form.
bool ReadHexColor(const std::string& text, std::initializer_list<float*> parts) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
  std::uint32_t bits = 0;
  const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // Six digits get an opaque alpha: #FF8000 becomes 0xFF8000FF. Both forms then have red in the
  // top byte.
  if (text.size() == 7) bits = bits << 8 | 0xFF;
  int shift = 24;
  for (float* part : parts) {
    *part = static_cast<float>(bits >> shift & 0xFF) / 255;
    // From 24 the shift reaches 0 at the fourth part, so there can be no more than four.
    // 0xFF8000FF gives 1, about 0.502, 0 and 1.
    shift -= 8;
  }
  return true;
}
}  // namespace

// Both limits are included. Null is refused here, so a reader that accepts it must test for it
// first.
std::int64_t ReadWhole(const JsonValue& from, JsonReader& reader, std::int64_t least, std::int64_t most) {
  std::int64_t number = 0;
  if (!AsWhole(from, number)) reader.Refuse(from, "a whole number");
  if (number < least || number > most) reader.Refuse(from, Format("a number from {} to {}", least, most));
  return number;
}

// Also accepts a number written as text. from_chars understands "inf" and "nan", hence the finite
// check for that case. `most` limits the size in both directions.
double ReadReal(const JsonValue& from, JsonReader& reader, double most) {
  double number = 0;
  if (const double* real = from.AsReal())
    number = *real;
  else if (const std::int64_t* whole = from.AsWhole())
    number = static_cast<double>(*whole);
  else if (!from.IsText() || !FromText(*from.AsText(), number) || !std::isfinite(number))
    reader.Refuse(from, "a number");
  if (std::abs(number) > most) reader.Refuse(from, "a smaller number");
  return number;
}

// Words are tried first, then integers, also as text. An integer is returned as it is, without
// looking for it among the words. The error lists at most six words.
std::int64_t ReadEnum(const JsonValue& from, JsonReader& reader, EnumWordList names) {
  std::int64_t number = 0;
  if (const std::string* text = from.AsText())
    if (const EnumWord* name = names.Find(*text)) return name->Value;
  if (!AsWhole(from, number)) {
    std::string known;
    for (std::size_t i = 0; i < names.Count && i < 6; ++i) known += (i ? ", " : "") + std::string(names.First[i].Word);
    reader.Refuse(from, Format("one of {}{}", known, names.Count > 6 ? " ..." : ""));
  }
  return number;
}

// Widening 0.1f directly gives 0.10000000149011612. Going through the float's text gives the
// double nearest to that text, so "0.1" becomes 0.1 and is written with few digits.
double ShortestDouble(float value) {
  double number = value;
  FromText(ToText(value), number);
  return number;
}

void JsonOf<bool>::Read(const JsonValue& from, bool& into, JsonReader& reader) {
  if (from.IsNull()) return;
  if (!from.AsBool()) reader.Refuse(from, "true or false");
  into = *from.AsBool();
}

// Null makes the text empty, while the bool and date readers here leave their target unchanged.
void JsonOf<std::string>::Read(const JsonValue& from, std::string& into, JsonReader& reader) {
  if (!from.IsNull() && !from.IsText()) reader.Refuse(from, "a text");
  into = from.IsNull() ? std::string() : *from.AsText();
}

void JsonOf<DateTime>::Read(const JsonValue& from, DateTime& into, JsonReader& reader) {
  if (from.IsNull()) return;
  // A value that is not a text becomes an empty optional, so it is refused the same way as a text
  // that cannot be parsed.
  const auto time = from.IsText() ? ParseDateTime(*from.AsText()) : std::nullopt;
  if (!time) reader.Refuse(from, "a date and time");
  into = *time;
}

JsonValue JsonOf<DateTime>::Write(DateTime value, JsonWriter&) { return ToText(value); }

void ReadFloats(const JsonValue& from, JsonReader& reader, const char* names, std::initializer_list<float*> parts) {
  // Hex text is tried only for colors. If it is malformed, ReadParts receives the same text and
  // refuses it.
  if (names[0] == 'r' && from.IsText() && ReadHexColor(*from.AsText(), parts)) return;
  ReadParts(from, reader, names, parts.size(),
            [&](std::size_t i, const JsonValue& part) { JsonOf<float>::Read(part, *parts.begin()[i], reader); });
}

// Only the first `parts.size()` letters are used, so two parts read x and y.
void ReadWholes(const JsonValue& from, JsonReader& reader, std::initializer_list<int*> parts) {
  ReadParts(from, reader, "xyz", parts.size(),
            [&](std::size_t i, const JsonValue& part) { JsonOf<int>::Read(part, *parts.begin()[i], reader); });
}

JsonValue WriteFloats(const char* names, std::initializer_list<float> parts) {
  JsonValue::Members members;
  // `names` advances with the parts, so it needs a letter for each. A component such as 1.0f ends
  // up as the integer 1 through the JsonValue constructor.
  for (const float part : parts) members.push_back({std::string(1, *names++), ShortestDouble(part)});
  return members;
}

}  // namespace Engine

// Each type is instantiated once here, so code that reads or writes these types needs only Json.h.
ENGINE_RECORD(bool);
ENGINE_RECORD(int);
ENGINE_RECORD(std::int64_t);
ENGINE_RECORD(float);
ENGINE_RECORD(double);
ENGINE_RECORD(std::string);
ENGINE_RECORD(Engine::Vec2);
ENGINE_RECORD(Engine::Vec3);
ENGINE_RECORD(Engine::Vec2Int);
ENGINE_RECORD(Engine::Color);
ENGINE_RECORD(Engine::Curve);
ENGINE_RECORD(Engine::Ease);
ENGINE_RECORD(std::vector<int>);
ENGINE_RECORD(std::vector<float>);
ENGINE_RECORD(std::vector<std::string>);
