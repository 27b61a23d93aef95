#pragma once
#include <string>
#include <vector>

namespace Levels {

constexpr int Columns = 8, Rows = 11;

// A hand-drawn board shape or element pattern. The two text files explain their characters.
struct Drawing {
  std::string Name;
  std::vector<std::string> Tags;
  std::vector<std::string> Lines;  // the bottom one first

  int Height() const { return static_cast<int>(Lines.size()); }
  bool IsSymmetric() const;
  bool Has(std::string_view tag) const;
};

const std::vector<Drawing>& Shapes();
const std::vector<Drawing>& Patterns();

}  // namespace Levels
