/*
 * Turns numbers into text with std::to_chars and fills patterns with values that Format has
 * already converted to text.
 */
#include "engine/base/Format.h"

#include <charconv>
#include <cmath>

#include "engine/base/Text.h"

namespace Engine {

namespace {
template <class T>
std::string Digits(T value) {
  // Fixed notation can be long: the largest double has 309 digits before the point, and the
  // smallest ones need over 320 characters.
  char text[400];
  std::to_chars_result end;
  if constexpr (std::is_floating_point_v<T>) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    // Catches negative zero as well, which would otherwise print as "-0".
    if (value == 0) return "0";
    end = std::to_chars(text, text + sizeof(text), value, std::chars_format::fixed);
  } else {
    end = std::to_chars(text, text + sizeof(text), value);
  }
  return {text, end.ptr};
}
}  // namespace

std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToText(long long value) { return Digits(value); }
std::string ToText(unsigned long long value) { return Digits(value); }
std::string ToText(float value) { return Digits(value); }
std::string ToText(double value) { return Digits(value); }

std::string FormatWith(std::string_view pattern, std::initializer_list<std::string> values) {
  std::string result;
  std::size_t next = 0;
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    const std::size_t close = pattern[i] == '{' ? pattern.find('}', i) : std::string_view::npos;
    if (close == std::string_view::npos) {
      result += pattern[i];
      continue;
    }
    const std::string_view name = pattern.substr(i + 1, close - i - 1);
    // An explicit index does not advance the counter: "{} {0} {}" with a and b gives "a a b". A
    // name that is no number gets an index out of range.
    const std::size_t index = name.empty() ? next++ : ParseNumber<std::size_t>(name).value_or(values.size());
    if (index < values.size()) {
      result += *(values.begin() + index);
      i = close;
    } else {
      // Copies only the brace, so the text after it is still searched: with one value, "{5} {0}"
      // keeps its first part and fills the second.
      result += pattern[i];
    }
  }
  return result;
}

}  // namespace Engine
