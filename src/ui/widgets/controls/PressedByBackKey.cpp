#include "engine/assets/RegisterComponent.h"
#include "engine/input/Seen.h"
#include "engine/input/Touches.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// The back key presses the button on this object while the player could touch it, also where the menu around it is
// blocked.
class PressedByBackKey : public Component {
 public:
  static constexpr int Order = -600;  // before BackKey

  void OnFrame() override {
    Engine::Touches& touches = Engine::Touches::Current();
    if (!touches.WasPressed(Engine::Key::Back) || !Engine::TouchablePoint(GetObject())) return;
    touches.Spend(Engine::Key::Back);
    GetObject().Get<GenericButton>()->Click();
  }

 private:
  BOOST_DESCRIBE_CLASS(PressedByBackKey, (Component), (), (), ())
};
ENGINE_COMPONENT(PressedByBackKey);

}  // namespace
