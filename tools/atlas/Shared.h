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

  // What a drawing needs of it, so that a change here touches only the drawings that show it.
  // Throws when the drawing refers to something that does not exist, or defines a shared id itself.
  std::string For(const std::string& drawing) const;

 private:
  struct Part {
    std::string Text;
    std::set<std::string> References;
  };

  void Read(const std::string& text);

  std::vector<Part> _parts;
  std::map<std::string, std::size_t> _places;  // id to part
  std::set<std::size_t> _always;               // styles have no id and count for everything
};

}  // namespace Atlas
