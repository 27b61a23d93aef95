#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

// A shader that materials can use: its fragment code and the names of its properties and keywords.
struct Look {
  struct Property {
    std::string_view Name;
    Vec4 Value;  // the default value
  };

  std::string_view Name;
  std::string Paint;                            // the body of the fragment shader
  std::vector<Property> Properties;             // P[0], P[1] ... in the shader; the first is always the tint
  std::vector<std::string_view> Keywords = {};  // Keyword(0), Keyword(1) ...
  bool KnowsPlace = false;                      // the shader reads `place`: 0 to 1 across the drawn item, y up
  bool Erases = false;

  static const std::vector<Look>& All();
  static const Look* Find(std::string_view name);
};

}  // namespace Engine
