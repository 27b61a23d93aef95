#pragma once
#include "engine/canvas/Layout.h"

namespace Engine {

// The inner margins of a rectangle, in canvas units.
struct Padding {
  float left = 0, bottom = 0, right = 0, top = 0;
  constexpr bool operator==(const Padding&) const = default;
};
BOOST_DESCRIBE_STRUCT(Padding, (), (left, bottom, right, top))

// The settings of a Stack.
struct StackFields {
  bool isVertical = true;
  float spacing = 0;
  Padding padding;
  Vec2 alignment{0.5f, 1};  // 0: left or bottom, 1: right or top
  bool isReversed = false;  // puts the first child at the bottom or on the right

  bool operator==(const StackFields&) const = default;
};
BOOST_DESCRIBE_STRUCT(StackFields, (), (isVertical, spacing, padding, alignment, isReversed))

// A layout that arranges the active children in a column or row. They keep their sizes, and a child that is stretched
// along the cross axis also keeps its position on that axis.
class Stack : public Layout, public StackFields {
 public:
  float ContentWidth() override { return ContentLength(false); }
  float ContentHeight() override { return ContentLength(true); }

 protected:
  void Arrange() override;
  bool HasChanged() override;

 private:
  float ContentLength(bool upwards) const;
  StackFields _built;
  BOOST_DESCRIBE_CLASS(Stack, (Layout, StackFields), (), (), ())
};

}  // namespace Engine
