#pragma once
#include "engine/canvas/Grid.h"
#include "engine/canvas/Stack.h"

// The engine's layouts under the names that the screens use. They update before each frame is drawn; Rebuild() updates
// at once.
class CustomLayoutGroup : public Engine::Stack {
  BOOST_DESCRIBE_CLASS(CustomLayoutGroup, (Engine::Stack), (), (), ())
};

class CustomGridLayout : public Engine::Grid {
  BOOST_DESCRIBE_CLASS(CustomGridLayout, (Engine::Grid), (), (), ())
};

// A vertical layout that sets its object's height to that of its children.
class BasicVerticalLayoutAndSizeFitter : public CustomLayoutGroup {
 protected:
  void Arrange() override {
    GetRect().SetHeight(ContentHeight());
    CustomLayoutGroup::Arrange();
  }

 private:
  BOOST_DESCRIBE_CLASS(BasicVerticalLayoutAndSizeFitter, (CustomLayoutGroup), (), (), ())
};
