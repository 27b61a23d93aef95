#pragma once
#include "board/effects/camera/BoardCameraSettings.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/controls/GenericButton.h"

// Explains the double-rewards boost on the level start popup. A tap hides it.
// STAND-IN: the icons of the doubled rewards (see DoubleBoosterTooltip) and the base RewardToolTip are missing.
class DoubleRewardToolTip : public Component {
 public:
  Ref<GenericButton> button;

  void ShowWithScaleAnimation();

  void OnCreated() override;

 private:
  Engine::Tween _tween;

  BOOST_DESCRIBE_CLASS(DoubleRewardToolTip, (Component), (button), (), ())
};
