#pragma once
#include "engine/canvas/ScrollView.h"
#include "foundation/Names.h"
#include "ui/widgets/scroll/CustomHandle.h"

// A scroll bar that follows a scroll view from outside; the view has no reference to it.
class IndependentScrollBar : public Component {
 public:
  Ref<Engine::ScrollView> scrollRect;
  Ref<CustomHandle> handle;
  Ref<Object> top, bottom;  // the limits of the handle's centre
  float minSize = 100;

  void OnCreated() override;
  void OnLate() override;

 private:
  // The values that the handle was last fitted to. It moves in world space, so the bar's position is among them.
  struct Shape {
    float View = 0, Content = 0, Low = 0, High = 0;
    bool operator==(const Shape&) const = default;
  } _shape;
  void Arrange();

  BOOST_DESCRIBE_CLASS(IndependentScrollBar, (Component), (scrollRect, handle, top, bottom, minSize), (), ())
};
