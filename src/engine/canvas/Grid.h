#pragma once
#include "engine/canvas/Stack.h"

namespace Engine {

// The settings of a Grid.
struct GridFields {
  Vec2 cellSize{100, 100};
  Vec2 spacing;
  Padding padding;
  Vec2 alignment{0.5f, 1};  // of the whole block of cells
  int columns = 0;          // 0 means as many as fit

  bool operator==(const GridFields&) const = default;
};
BOOST_DESCRIBE_STRUCT(GridFields, (), (cellSize, spacing, padding, alignment, columns))

// A layout that puts the active children into equal cells, row by row from the upper left.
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
