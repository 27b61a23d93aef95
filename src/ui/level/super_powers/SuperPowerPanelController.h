#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/enums/GameTypes.h"
#include "ui/framework/APanelController.h"
#include "ui/level/hud/LevelSkin.h"
#include "ui/widgets/controls/GenericButton.h"

// Under the board: the super powers, and the way out.
class SuperPowerPanelController : public APanelController<> {
 public:
  Ref<Engine::Image> background;
  Engine::Sprite normalBackground, hardBackground, veryHardBackground;
  Engine::Sprite normalButton, hardButton, veryHardButton, lockedButton, countBadge, emptyBadge;
  Ref<GenericButton> tileBreakerButton, rowBreakerButton, columnBreakerButton, settingsButton;
  Engine::LocalisedText unlockedLocalizedString;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;

 private:
  GenericButton& ButtonOf(SuperPowerType type) const;
  void Choose(SuperPowerType type);
  void Update(SuperPowerType type);

  BOOST_DESCRIBE_CLASS(SuperPowerPanelController, (APanelController<>),
                       (background, normalBackground, hardBackground, veryHardBackground, normalButton, hardButton,
                        veryHardButton, lockedButton, countBadge, emptyBadge, tileBreakerButton, rowBreakerButton,
                        columnBreakerButton, settingsButton, unlockedLocalizedString),
                       (), ())
};
