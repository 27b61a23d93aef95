#pragma once
#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// "a,,b" has three parts; an empty text has one.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string_view Trim(std::string_view text);  // removes leading and trailing white space
std::string Replace(std::string_view text, std::string_view what, std::string_view by);

// Reads a text that is a number and nothing else.
template <class Number = int>
std::optional<Number> ParseNumber(std::string_view text) {
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// The numbers of "2.10.0" without trailing zeros, so that lists compare like versions. None for any other text.
std::optional<std::vector<unsigned>> ParseVersion(std::string_view text);

// Converts to the form used in analytics: "level start popup" and "LevelStartPopup" give "level_start_popup".
std::string ToSnakeCase(std::string_view text);

}  // namespace Engine
