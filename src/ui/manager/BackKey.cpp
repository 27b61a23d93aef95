#include "engine/assets/RegisterComponent.h"
#include "engine/input/Touches.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

// Offers the back key to the topmost window. If that does not handle it, the board or the UI manager asks whether to
// quit.
class BackKey : public Component {
 public:
  static constexpr int Order = -500;  // before the board and the menu

  void OnFrame() override {
    Engine::Touches& touches = Engine::Touches::Current();
    if (!touches.WasPressed(Engine::Key::Back) || !UIFrameHelper::UIFrame) return;
    // A block may end later in this frame, and the key must not then bypass the window that was opening.
    if (!UIFrameHelper::CanUserGiveInput()) return touches.Spend(Engine::Key::Back);
    UIWindow* window = TopOf(*UIFrameHelper::UIFrame->popupLayer);
    if (!window) window = TopOf(*UIFrameHelper::UIFrame->windowLayer);
    if (window && window->OnBackKey()) touches.Spend(Engine::Key::Back);
  }

 private:
  static UIWindow* TopOf(const Object& layer) {
    for (int i = layer.ChildCount(); i-- > 0;)
      if (auto* window = layer.Child(i).Get<UIWindow>(); window && window->IsVisible()) return window;
    return nullptr;
  }

  BOOST_DESCRIBE_CLASS(BackKey, (Component), (), (), ())
};
ENGINE_COMPONENT(BackKey);

}  // namespace
