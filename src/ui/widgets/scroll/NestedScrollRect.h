#pragma once
#include "engine/canvas/ScrollView.h"

// A scroll view inside another that scrolls along the other axis. It passes cross drags to the nearest parent that
// takes them.
class NestedScrollRect : public Engine::ScrollView {
 public:
  // The parent is looked up at each drag, so nothing needs updating after the view is moved.
  void ForceCacheDragComponents() {}

 private:
  BOOST_DESCRIBE_CLASS(NestedScrollRect, (Engine::ScrollView), (), (), ())
};
