#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/RectTransform.h"
#include "foundation/Names.h"

// Holds the rows of a long list, which are all as large as the first one and stand one below the other.
class ScrollContent : public Component {
 public:
  float verticalMargin = 0, topMargin = 0, bottomMargin = 0;

  // Known once it is created.
  float childHeight = 0, childWidth = 0, height = 0;
  float HalfChildHeight() const { return childHeight / 2; }

  void SetHeight(int count, float halfViewportHeight = 0);

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(ScrollContent, (Component), (verticalMargin, topMargin, bottomMargin), (), ())
};
