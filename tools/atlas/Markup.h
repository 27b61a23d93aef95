#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>

namespace Atlas {

// The opening tag of a drawing.
struct Root {
  std::map<std::string, std::string> Attributes;
  std::size_t NameEnd = 0;  // just behind "<svg"
  std::size_t TagEnd = 0;   // just behind the ">" of the opening tag
  bool Empty = false;       // "<svg/>"
};

std::string ReadFile(const std::filesystem::path& path);
Root ReadRoot(const std::string& text);

// The ids a piece of a drawing defines, and those it refers to.
std::set<std::string> Ids(const std::string& text);
std::set<std::string> References(const std::string& text);

// Returns the position after the element, comment or text that starts at `at`.
std::size_t SkipElement(const std::string& text, std::size_t at);

}  // namespace Atlas
