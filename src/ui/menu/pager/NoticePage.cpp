#include "engine/assets/RegisterComponent.h"
#include "ui/menu/pager/AMainMenuPanelController.h"

namespace {

// A page that only shows the notice in its template.
// STAND-IN: the leaderboards and store pages use it until they have their own classes.
class NoticePage : public AMainMenuPanelController {
  BOOST_DESCRIBE_CLASS(NoticePage, (AMainMenuPanelController), (), (), ())
};
ENGINE_COMPONENT(NoticePage);

}  // namespace
