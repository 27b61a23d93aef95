#pragma once
#include "engine/canvas/ScrollView.h"

// A list inside another one that scrolls the other way. Drags across it go to the nearest one further out that takes them.
class NestedScrollRect : public Engine::ScrollView {
 public:
  // That one is looked for anew with each drag, so a list that was moved needs nothing else.
  void ForceCacheDragComponents() {}

 private:
  BOOST_DESCRIBE_CLASS(NestedScrollRect, (Engine::ScrollView), (), (), ())
};
