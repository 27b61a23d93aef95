#pragma once
#include "ui/framework/APanelController.h"
#include "ui/widgets/controls/GenericButton.h"

// Covers the screen while a super power is aimed: it says what to tap, and a tap beside the board deselects.
class BaseSuperPowerSelectedPanelController : public APanelController<> {
 public:
  Ref<GenericButton> backGroundButton;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  void OnBackGroundButtonClicked();
  void OnSuperPowerPanelCloseRequested();

  bool _isClickedExitPanelButton = false;

  BOOST_DESCRIBE_CLASS(BaseSuperPowerSelectedPanelController, (APanelController<>), (backGroundButton), (), ())
};
