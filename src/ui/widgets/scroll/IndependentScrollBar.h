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

  void Arrange();  // after the list has another length

  void OnCreated() override;
  void OnStarted() override { Arrange(); }

 private:
  float _viewLength = 0, _contentLength = 0;
  BOOST_DESCRIBE_CLASS(IndependentScrollBar, (Component), (scrollRect, handle, top, bottom, minSize), (), ())
};
