#pragma once
#include "engine/canvas/Grid.h"
#include "engine/canvas/Stack.h"

// Rows, columns and grids under their names in the screens. They arrange themselves before each drawing; Rebuild() does it
// at once.
class CustomLayoutGroup : public Engine::Stack {
  BOOST_DESCRIBE_CLASS(CustomLayoutGroup, (Engine::Stack), (), (), ())
};

class CustomGridLayout : public Engine::Grid {
  BOOST_DESCRIBE_CLASS(CustomGridLayout, (Engine::Grid), (), (), ())
};

// A column that makes its object as high as what stands in it.
class BasicVerticalLayoutAndSizeFitter : public CustomLayoutGroup {
 protected:
  void Arrange() override {
    GetRect().SetHeight(ContentHeight());
    CustomLayoutGroup::Arrange();
  }

 private:
  BOOST_DESCRIBE_CLASS(BasicVerticalLayoutAndSizeFitter, (CustomLayoutGroup), (), (), ())
};
