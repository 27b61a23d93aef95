#pragma once
#include <string_view>

// Checks texts against the list of banned words.
struct ProfanityChecker {
  // Whether the whole text is a banned word, ignoring case, dots and commas.
  static bool ContainsProfanity(std::string_view sentence);
};
