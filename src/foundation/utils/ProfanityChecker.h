#pragma once
#include <string_view>

struct ProfanityChecker {
  // Whether the whole sentence is a word that nobody should be called. Case, dots and commas do not hide it.
  static bool ContainsProfanity(std::string_view sentence);
};
