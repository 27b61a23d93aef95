/*
 * Wires the two buttons of the quit question: one ends the application at once, the other only
 * closes the window.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/device/Application.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/UIWindow.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// Asks whether to quit the game.
class GameQuitPopup : public AWindowController<> {
 public:
  Ref<GenericButton> gameQuitButton, closePopupButton;

 protected:
  void AddListeners() override {
    // Quit is the whole action: the window is not closed first and nothing else runs here.
    gameQuitButton->Clicked.Add(this, [] { Engine::Application::Current().Quit(); });
    closePopupButton->Clicked.Add(this, &UIWindow::UI_Close);
  }

 private:
  BOOST_DESCRIBE_CLASS(GameQuitPopup, (AWindowController<>), (gameQuitButton, closePopupButton), (), ())
};
ENGINE_COMPONENT(GameQuitPopup);

}  // namespace
