#pragma once
#include "engine/canvas/Layout.h"

namespace Engine {

// Distances kept free inside a rectangle, in canvas units.
struct Padding {
  float left = 0, bottom = 0, right = 0, top = 0;
  constexpr bool operator==(const Padding&) const = default;
};
BOOST_DESCRIBE_STRUCT(Padding, (), (left, bottom, right, top))

struct StackFields {
  bool isVertical = true;
  float spacing = 0;
  Padding padding;
  Vec2 alignment{0.5f, 1};  // 0: left or bottom, 1: right or top
  bool isReversed = false;  // the first child at the bottom or on the right

  bool operator==(const StackFields&) const = default;
};
BOOST_DESCRIBE_STRUCT(StackFields, (), (isVertical, spacing, padding, alignment, isReversed))

// Puts the active children in a column or a row. They keep their sizes; one that is stretched across keeps its place in
// that direction too.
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
