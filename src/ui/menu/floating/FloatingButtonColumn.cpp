#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Stack.h"

namespace {

// A column of floating buttons. It shrinks when they need more height than it has, which keeps the scene in view.
class FloatingButtonColumn : public Engine::Stack {
 protected:
  void Arrange() override {
    Stack::Arrange();
    const float room = GetRect().Height(), needed = ContentHeight();
    GetRect().SetLocalScale(needed > room && room > 0 ? room / needed : 1);
  }

 private:
  BOOST_DESCRIBE_CLASS(FloatingButtonColumn, (Engine::Stack), (), (), ())
};
ENGINE_COMPONENT(FloatingButtonColumn);

}  // namespace
