#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/RectTransform.h"
#include "foundation/Names.h"

// The content of a long vertical list whose rows all have the size of the first.
class ScrollContent : public Component {
 public:
  float verticalMargin = 0, topMargin = 0, bottomMargin = 0;

  // Valid after OnCreated.
  float childHeight = 0, childWidth = 0, height = 0;
  float HalfChildHeight() const { return childHeight / 2; }

  void SetHeight(int count, float halfViewportHeight = 0);

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(ScrollContent, (Component), (verticalMargin, topMargin, bottomMargin), (), ())
};
