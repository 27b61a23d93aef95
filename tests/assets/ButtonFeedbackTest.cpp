#include "engine/assets/Templates.h"
#include "engine/canvas/CutOut.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/TextField.h"
#include "engine/canvas/Toggle.h"
#include "foundation/utils/Texts.h"
#include "support/EngineTest.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

class ButtonFeedbackTest : public EngineTest {
 protected:
  // Calls `check` with each button of the game's templates and its path. Any other control that takes clicks fails,
  // since only a GenericButton gives feedback.
  template <class F>
  static void ForEachButton(F check) {
    int count = 0;
    for (const std::string& file : Engine::Templates::List()) {
      if (file.starts_with("device/")) continue;  // the debug panel and the dialogs of the simulated device
      for (const Component* component : Engine::Templates::Find(file)->GetAllInChildren<Component>(true)) {
        if (!dynamic_cast<const Engine::ClickHandler*>(component)) continue;
        const std::string path = file + ": " + component->GetObject().Path();
        if (const auto* button = dynamic_cast<const GenericButton*>(component)) {
          check(*button, path);
          ++count;
          continue;
        }
        const bool isText = dynamic_cast<const Engine::TextField*>(component) || path.ends_with("view/description");
        const bool isSample = dynamic_cast<const Engine::Toggle*>(component) && !file.starts_with("screens/");
        EXPECT_TRUE(isText || isSample) << path << " is no GenericButton";
      }
    }
    EXPECT_GT(count, 200);
  }
};

TEST_F(ButtonFeedbackTest, EveryButtonMakesASound) {
  // The code of these decides whether a tap counts, and plays the sound then.
  const char* const exceptions[] = {"BreakerPanel/background", "active/propellerButton", "TutorialPopup/outside"};
  ForEachButton([&](const GenericButton& button, const std::string& path) {
    for (const char* end : exceptions)
      if (path.ends_with(end)) return;
    EXPECT_NE(Game::Common::Utils::GetButtonClickTypeFromButtonID(button.buttonId), Game::Enum::ButtonClickType::None)
        << path;
  });
}

// A press scales the button's own object, so its picture must be on that object or below it. A mere tap area, as for
// "Tap to continue", has no sprite or is a hole in a shade, and says so with a pressScaleFactor of 1.
TEST_F(ButtonFeedbackTest, EveryButtonShrinksWhileItIsPressed) {
  ForEachButton([](const GenericButton& button, const std::string& path) {
    const auto* image = button.GetObject().Get<Engine::Image>();
    if (button.pressScaleFactor == 1 && image && (!image->sprite || button.GetObject().Get<Engine::CutOut>())) return;
    const auto graphics = button.GetObject().GetAllInChildren<Engine::Graphic>(true);
    EXPECT_LT(button.pressScaleFactor, 1) << path;
    EXPECT_TRUE(std::any_of(graphics.begin(), graphics.end(), [](const auto* graphic) { return graphic->color.a > 0; }))
        << path << " has nothing visible that could shrink";
  });
}

}  // namespace
