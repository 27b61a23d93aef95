/*
 * Explains a race in a window whose panel leads through the steps. The request's flag travels
 * through the route into the properties, and when the panel calls back, the window closes and the
 * flag decides whether the race's own popup is requested next. The level race also writes its
 * finish score into the first part, while the streak voyage uses the shared behaviour unchanged.
 */
#include "engine/assets/RegisterComponent.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/races/WinstreakEventManager.h"
#include "events/widgets/EventTutorialPanel.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"

namespace {

class RaceTutorialProperties : public WindowProperties {
 public:
  explicit RaceTutorialProperties(bool shouldOpenEventPopup = false) : shouldOpenEventPopup(shouldOpenEventPopup) {}

  bool shouldOpenEventPopup;  // when the player continues
};

// Explains a race in steps that appear one after the other.
template <class Manager>
class ARaceTutorialPopup : public AWindowController<RaceTutorialProperties> {
 public:
  Ref<EventTutorialPanel> panel;

  bool OnBackKey() override {
    // Back is handed to the panel, not to UI_Close(). The window closes only in the callback that
    // On_UIOPen gives to the panel.
    panel->Close();
    return true;
  }

 protected:
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // The window closes first and the race popup is requested after it. Properties() is still read
    // after UI_Close(), so closing must leave the properties in place.
    panel->Show({this, [this] {
                   UI_Close();
                   if (Properties().shouldOpenEventPopup)
                     Signals::Get<typename Manager::Names::ShowPopup>().Dispatch(false);
                 }});
  }

 private:
  using Base = AWindowController<RaceTutorialProperties>;
  BOOST_DESCRIBE_CLASS(ARaceTutorialPopup, (Base), (panel), (), ())
};

class LevelRaceEventTutorialPopup : public ARaceTutorialPopup<LevelRaceEventManager> {
 public:
  Ref<Engine::Label> tutorialPart1Text;
  Engine::LocalisedText tutorialPart1String;

 protected:
  void On_UIOPen() override {
    ARaceTutorialPopup::On_UIOPen();
    // Filled at each opening, so the text follows the score in force: with a finish score of 20,
    // "{{count}}" becomes "20".
    tutorialPart1Text->text = Engine::Replace(tutorialPart1String.Text(), "{{count}}",
                                              Engine::ToText(LevelRaceEventManager::GetFinishScore()));
  }

 private:
  using Base = ARaceTutorialPopup<LevelRaceEventManager>;
  BOOST_DESCRIBE_CLASS(LevelRaceEventTutorialPopup, (Base), (tutorialPart1Text, tutorialPart1String), (), ())
};
ENGINE_COMPONENT(LevelRaceEventTutorialPopup);

class WinstreakEventTutorialPopup : public ARaceTutorialPopup<WinstreakEventManager> {
  using Base = ARaceTutorialPopup<WinstreakEventManager>;
  BOOST_DESCRIBE_CLASS(WinstreakEventTutorialPopup, (Base), (), (), ())
};
ENGINE_COMPONENT(WinstreakEventTutorialPopup);

// One factory serves both routes, because the properties do not depend on the race.
const auto MakeRaceTutorialProperties = [](bool shouldOpenEventPopup) {
  return std::make_shared<RaceTutorialProperties>(shouldOpenEventPopup);
};
const ScreenRoute LevelRaceTutorialRoute = ScreenRoute::Open<RequestShowLevelRaceEventTutorialPopup>(
    "LevelRaceEvent_TutorialPanel", MakeRaceTutorialProperties);
const ScreenRoute StreakVoyageTutorialRoute = ScreenRoute::Open<RequestShowWinstreakEventTutorialPopup>(
    "WinStreakEvent_TutorialPanel", MakeRaceTutorialProperties);

}  // namespace
