#pragma once
#include "engine/tween/Tween.h"
#include "ui/framework/APanelController.h"

// Shows the "tap to skip" hint during the end of a won level, in the early levels only.
class TapToSkipPanel : public APanelController<> {
 public:
  Ref<Object> tapToSkipT;

 protected:
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  Engine::Tween _tapToSkipTween;
  BOOST_DESCRIBE_CLASS(TapToSkipPanel, (APanelController<>), (tapToSkipT), (), ())
};
