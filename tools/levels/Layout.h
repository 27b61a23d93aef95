#pragma once
#include <array>
#include <optional>

#include "Drawings.h"
#include "Plan.h"

namespace Levels {

// A shape with the elements of a level laid on it, before colours and healths are chosen.
struct Layout {
  // One cell of a pattern: the element, and the character that it was drawn with.
  struct Mark {
    const Levels::Element* Element = nullptr;
    char Sign = 0;
  };
  struct Cell {
    char Ground = '.';  // the character of the shape
    Mark Item, Shield;

    bool IsActive() const { return Ground != '.'; }
    bool IsOpen() const;  // it holds a piece that can be linked
  };
  struct Layer {
    const Levels::Element* Element;
    std::string Name;  // of the pattern or the features
    bool IsScattered;
    int Cells;
  };

  Drawing Shape;
  std::vector<Layer> Layers;
  std::array<std::array<Cell, Rows>, Columns> Cells;
};

// Empty when the elements do not fit the shape that this seed draws.
std::optional<Layout> MakeLayout(const LevelPlan& plan, int seed);

}  // namespace Levels
