#pragma once
#include "engine/canvas/ScrollView.h"
#include "foundation/Names.h"
#include "ui/widgets/scroll/CustomHandle.h"

// A scroll bar of a list that knows nothing of it.
class IndependentScrollBar : public Component {
 public:
  Ref<Engine::ScrollView> scrollRect;
  Ref<CustomHandle> handle;
  Ref<Object> top, bottom;  // where the handle's middle may travel
  float minSize = 100;

  void OnCreated() override;
  void OnLate() override;

 private:
  // What the handle was fitted to. It travels in the world, so the bar's own place counts too.
  struct Shape {
    float View = 0, Content = 0, Low = 0, High = 0;
    bool operator==(const Shape&) const = default;
  } _shape;
  void Arrange();

  BOOST_DESCRIBE_CLASS(IndependentScrollBar, (Component), (scrollRect, handle, top, bottom, minSize), (), ())
};
