/*
 * Shows the weekly tutorial steps when the window opens and hands them UI_Close as the callback.
 * The route below binds the request signal to the screen by name, so a caller needs the signal but
 * not the class.
 */
#include "engine/assets/RegisterComponent.h"
#include "events/widgets/EventTutorialPanel.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"

namespace {

// Explains the weekly board step by step.
class WeeklyInfoTutorialPanel : public AWindowController<> {
 public:
  Ref<EventTutorialPanel> steps;

 protected:
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    steps->Show({this, &WeeklyInfoTutorialPanel::UI_Close});
  }

 private:
  BOOST_DESCRIBE_CLASS(WeeklyInfoTutorialPanel, (AWindowController<>), (steps), (), ())
};
ENGINE_COMPONENT(WeeklyInfoTutorialPanel);

const ScreenRoute WeeklyInfoRoute = ScreenRoute::Open<RequestWeeklyInfoTutorialPopup>("WeeklyInfoTutorialPopup");

}  // namespace
