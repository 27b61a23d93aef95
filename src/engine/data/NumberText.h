#pragma once
#include "engine/base/Text.h"

namespace Engine {

// Reads a number that a person may have written: with white space around it, or with a plus sign.
template <class Number>
std::optional<Number> ReadNumber(std::string_view text) {
  text = Trim(text);
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  return ParseNumber<Number>(text);
}

}  // namespace Engine
