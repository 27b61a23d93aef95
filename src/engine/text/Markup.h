#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/TextLayout.h"

namespace Engine {

// Parses the markup tags of a text and tracks the style that they give to the letters between them.
class Markup {
 public:
  Markup(std::vector<TextMarks>& found, std::vector<std::string>& links, float size);

  // Consumes the tag at `at`. Returns false if it is not a known tag; it is then plain text.
  bool Take(std::string_view text, std::size_t& at);
  int Current() const { return _current; }  // index into `found`

 private:
  enum class Kind { Bold, Italic, Color, Size, Link };
  struct Open {
    Kind What;
    TextMarks Value;
  };

  bool Begin(std::string_view name, std::string_view value);
  bool End(std::string_view name);
  void Update();

  std::vector<TextMarks>& _found;
  std::vector<std::string>& _links;
  std::vector<Open> _open;
  float _size;
  int _current = 0;
};

}  // namespace Engine
