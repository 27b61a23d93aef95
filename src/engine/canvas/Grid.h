#pragma once
#include "engine/canvas/Stack.h"

namespace Engine {

struct GridFields {
  Vec2 cellSize{100, 100};
  Vec2 spacing;
  Padding padding;
  Vec2 alignment{0.5f, 1};  // of all cells together
  int columns = 0;          // 0: as many as there is room for

  bool operator==(const GridFields&) const = default;
};
BOOST_DESCRIBE_STRUCT(GridFields, (), (cellSize, spacing, padding, alignment, columns))

// Puts the active children into cells of one size, row by row from the upper left.
class Grid : public Layout, public GridFields {
 public:
  float ContentWidth() override;
  float ContentHeight() override;

 protected:
  void Arrange() override;
  bool HasChanged() override;

 private:
  int ChildrenShown() const;
  int ColumnsFor(int count) const;
  GridFields _built;
  BOOST_DESCRIBE_CLASS(Grid, (Layout, GridFields), (), (), ())
};

}  // namespace Engine
