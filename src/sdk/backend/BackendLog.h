#pragma once
#include <string>
#include <string_view>

// The log file of economy changes and claimed rewards, which players attach to help-desk tickets.
struct BackendLog {
  static constexpr std::size_t MostCharacters = 1'000'000;  // the oldest lines are cut

  static void Append(std::string_view lines);
  static std::string Read();  // empty without a file
};
