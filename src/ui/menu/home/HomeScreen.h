/*
 * Declares the screen's labels and buttons and the hooks through which the panel base class sets
 * it up and opens it.
 */
#pragma once
#include "engine/text/Label.h"
#include "ui/framework/APanelController.h"
#include "ui/widgets/controls/GenericButton.h"

// The town, what the player owns, and the way into the next level.
class HomeScreen : public APanelController<> {
 public:
  Ref<Engine::Label> goldText, starText, lifeText, levelText;
  Ref<GenericButton> goldButton, starButton, lifeButton, playButton, optionsButton;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;

 private:
  // Reads the saved values afresh each time and keeps no copy, so calling it more often than
  // needed does no harm.
  void Update();

  BOOST_DESCRIBE_CLASS(HomeScreen, (APanelController<>),
                       (goldText, starText, lifeText, levelText, goldButton, starButton, lifeButton, playButton,
                        optionsButton),
                       (), ())
};
