#pragma once
#include "board/effects/skeletons/SpineController.h"

// A bubble floats on in one clip until it is asked for another.
class BubbleSpineController : public SpineController {
 public:
  void PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float startDelay,
                     ::SpinePlayAnimationType continueIdlePlayAnimationType, float startFrame,
                     const Action<>& animationCompleteCallBack) override;

  BOOST_DESCRIBE_CLASS(BubbleSpineController, (SpineController), (), (), ())
};
