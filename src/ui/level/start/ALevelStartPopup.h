#pragma once
#include "engine/text/LocalisedText.h"
#include "ui/framework/AWindowController.h"
#include "ui/level/banner/LevelStartBanner.h"
#include "ui/popups/BasePopupController.h"

// What the start popups of normal and bonus levels share: the title, the banner, play and close.
class ALevelStartPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Engine::LocalisedText levelLocalizedString;
  Ref<LevelStartBanner> levelStartBanner;

  void On_BackgroundClickClose() override;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  void OnClickedPlayButton();
  // Sets the place and the height of the frame without the banner. The frame grows while the banner shows anything.
  void SetFrameRect(float yPos, float height);

 private:
  void OnClickedCloseButton();
  void FitFrameToBanner();

  float _heightWithoutBanner = 0;
  bool _isPlayTapped = false;  // since the popup has opened; the level may still wait for other devices

  BOOST_DESCRIBE_CLASS(ALevelStartPopup, (AWindowController<>),
                       (basePopupController, levelLocalizedString, levelStartBanner), (), ())
};
