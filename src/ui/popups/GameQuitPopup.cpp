#include "engine/data/RegisterComponent.h"
#include "engine/device/Application.h"
#include "ui/popups/ANoticePopup.h"

namespace {

// Asks whether to quit the game.
class GameQuitPopup : public ANoticePopup {
  void Confirmed() override { Engine::Application::Current().Quit(); }
  BOOST_DESCRIBE_CLASS(GameQuitPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(GameQuitPopup);

}  // namespace
