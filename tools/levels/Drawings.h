#pragma once
#include <string>
#include <vector>

namespace Levels {

constexpr int Columns = 8, Rows = 11;

// A hand-drawn board shape, picture or element pattern. The three text files explain their characters.
struct Drawing {
  std::string Name;
  std::vector<std::string> Tags;   // of a picture: the names of its features
  std::vector<std::string> Lines;  // the bottom one first

  int Height() const { return static_cast<int>(Lines.size()); }
  bool IsSymmetric() const;
  bool HasTeleports() const;
  bool Has(std::string_view tag) const;
};

const std::vector<Drawing>& Shapes();
const std::vector<Drawing>& Pictures();
const std::vector<Drawing>& Patterns();

}  // namespace Levels
