/*
 * Splits, trims, replaces and converts short texts. Split and Trim return views into the
 * characters they are given, so that text must outlive the result, while Replace and ToSnakeCase
 * build new strings.
 */
#include "engine/base/Text.h"

namespace Engine {

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (std::size_t start = 0;;) {
    const std::size_t end = text.find(separator, start);
    // After the last separator end is npos; the count is then huge and substr cuts it to the rest
    // of the text.
    parts.push_back(text.substr(start, end - start));
    if (end == std::string_view::npos) return parts;
    start = end + 1;
  }
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view spaces = " \t\r\n\v\f";
  const std::size_t first = text.find_first_not_of(spaces);
  return first == std::string_view::npos ? "" : text.substr(first, text.find_last_not_of(spaces) - first + 1);
}

std::string Replace(std::string_view text, std::string_view what, std::string_view by) {
  std::string result;
  for (std::size_t start = 0;;) {
    // An empty search text would be found at each position without advancing, so it counts as not
    // found and the text is returned unchanged.
    const std::size_t end = what.empty() ? std::string_view::npos : text.find(what, start);
    result += text.substr(start, end - start);
    if (end == std::string_view::npos) return result;
    result += by;
    start = end + what.size();
  }
}

std::optional<std::vector<unsigned>> ParseVersion(std::string_view text) {
  std::vector<unsigned> numbers;
  for (const std::string_view part : Split(text, '.')) {
    const auto number = ParseNumber<unsigned>(part);
    // An empty part is not a number either, so "1..2" and "" give no version.
    if (!number) return std::nullopt;
    numbers.push_back(*number);
  }
  while (!numbers.empty() && numbers.back() == 0) numbers.pop_back();
  return numbers;
}

std::string ToSnakeCase(std::string_view text) {
  std::string result;
  bool startsWord = true;
  for (const char c : text) {
    const bool isBlank = c == ' ' || (c >= '\t' && c <= '\r');
    const bool isLower = c >= 'a' && c <= 'z', isUpper = c >= 'A' && c <= 'Z';
    if (!isBlank) {
      // A capital starts a word even within a run of them, so "ABTest" becomes "a_b_test". A digit
      // does not: "level 2" becomes "level2".
      if (!result.empty() && (isUpper || (startsWord && isLower))) result += '_';
      result += isUpper ? static_cast<char>(c + ('a' - 'A')) : c;
    }
    startsWord = c == ' ';
  }
  return result;
}

}  // namespace Engine
