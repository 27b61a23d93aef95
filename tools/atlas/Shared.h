#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace Atlas {

// Gradients, symbols and filters that all drawings may use.
class Shared {
 public:
  explicit Shared(const std::filesystem::path& folder);

  // Returns only the definitions that a drawing uses, so that changing one redraws only those drawings. Throws if the
  // drawing refers to an unknown id, or defines a shared id itself.
  std::string For(const std::string& drawing) const;

 private:
  struct Part {
    std::string Text;
    std::set<std::string> References;
  };

  void Read(const std::string& text);

  std::vector<Part> _parts;
  std::map<std::string, std::size_t> _places;  // id to part
  std::set<std::size_t> _always;               // parts without an id, such as styles, are always included
};

}  // namespace Atlas
