#pragma once
#include "engine/tween/Tween.h"
#include "ui/framework/APanelController.h"

// Says that the end of a won level can be skipped, to those who have not seen it often.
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
