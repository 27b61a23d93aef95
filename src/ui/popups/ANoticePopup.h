#pragma once
#include "ui/framework/AWindowController.h"
#include "ui/popups/BasePopupController.h"

// Base of popups that say something and take one answer. Closing one is an answer too.
class ANoticePopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Engine::LocalisedText contentString;

  void On_BackgroundClickClose() override { Decline(); }

 protected:
  virtual void Confirmed() {}
  virtual void Declined() {}

  void AddListeners() override;
  void On_UIOPen() override;

 private:
  void Confirm();
  void Decline();

  BOOST_DESCRIBE_CLASS(ANoticePopup, (AWindowController<>), (basePopupController, contentString), (), ())
};
