/*
 * Turns text into single values and throws if the text does not fit, which the templates in the
 * header build on. Nothing here trims its input; callers use WithoutSpaces where spaces are
 * allowed.
 */
#include "sdk/core/remote_config/RemoteValue.h"

#include "engine/data/NumberText.h"

namespace RemoteValue {

namespace {
template <class Number>
Number ReadNumber(std::string_view text, const char* what) {
  const auto number = Engine::ReadNumber<Number>(text);
  if (!number) throw std::invalid_argument(what);
  return *number;
}
}  // namespace

// Words must match exactly, so "True" or " 1" throws. Empty text means false.
bool ReadBool(std::string_view text) {
  for (const std::string_view word : {"1", "true", "t", "yes", "y", "on"})
    if (text == word) return true;
  for (const std::string_view word : {"0", "false", "f", "no", "n", "off", ""})
    if (text == word) return false;
  throw std::invalid_argument("It is neither true nor false");
}

std::int64_t ReadInteger(std::string_view text, std::int64_t least, std::int64_t most) {
  const auto number = ReadNumber<std::int64_t>(text, "It is not a whole number");
  if (number < least || number > most) throw std::out_of_range("It is out of range");
  return number;
}

double ReadReal(std::string_view text, double most) {
  const auto number = ReadNumber<double>(text, "It is not a number");
  // The negated comparison also rejects NaN, for which every ordered comparison is false; `> most`
  // would let it through.
  if (!(std::abs(number) <= most)) throw std::out_of_range("It is out of range");
  return number;
}

// A name goes before a number. Other text must be a whole number in the range of int, which need
// not belong to a name.
std::int64_t ReadEnum(std::string_view text, Engine::EnumWordList names) {
  if (const Engine::EnumWord* found = names.Find(text)) return found->Value;
  return ReadInteger(text, std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
}

std::string WithoutSpaces(std::string_view text) {
  std::string rest(text);
  // The cast matters because isspace is undefined for negative char values, such as bytes of UTF-8
  // text.
  std::erase_if(rest, [](char c) { return std::isspace(static_cast<unsigned char>(c)) != 0; });
  return rest;
}

}  // namespace RemoteValue
