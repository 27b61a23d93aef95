#include "engine/assets/RegisterComponent.h"
#include "ui/menu/options/MainMenuOptionsPopup.h"
#include "ui/menu/pager/AMainMenuPanelController.h"

namespace {

// The options in the form of a page. The pager has no place for it, so it hides itself whenever it is shown.
class MainMenuOptionsPanel : public AMainMenuPanelController {
 public:
  Ref<MainMenuOptionsPopup> mainMenuOptionsPopup;
  static constexpr Engine::Note Notes[] = {{"mainMenuOptionsPopup", Engine::MayBeUnbound},
                                           {"normalTopGo", Engine::MayBeUnbound},
                                           {"endlessTopGo", Engine::MayBeUnbound}};

 protected:
  void On_UIOPen() override { GetObject().SetActive(false); }

 private:
  BOOST_DESCRIBE_CLASS(MainMenuOptionsPanel, (AMainMenuPanelController), (mainMenuOptionsPopup), (), ())
};
ENGINE_COMPONENT(MainMenuOptionsPanel);

}  // namespace
