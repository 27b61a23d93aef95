#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

// One way of painting: a fragment program with the names of what can be set.
struct Look {
  struct Property {
    std::string_view Name;
    Vec4 Value;  // until it is set
  };

  std::string_view Name;
  std::string Paint;                     // the body of its fragment program
  std::vector<Property> Properties;      // P[0], P[1] ... in the program; the first is always the tint
  std::vector<std::string_view> Keywords = {};  // Keyword(0), Keyword(1) ...
  bool KnowsPlace = false;               // reads `place`: 0 to 1 across the thing that is drawn, y up
  bool Erases = false;

  static const std::vector<Look>& All();
  static const Look* Find(std::string_view name);
};

}  // namespace Engine
