#pragma once
#include "board/effects/skeletons/SpineController.h"

// The skeleton of a bubble, which keeps playing one clip until another is requested.
class BubbleSpineController : public SpineController {
 public:
  void PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float startDelay,
                     ::SpinePlayAnimationType continueIdlePlayAnimationType, float startFrame,
                     const Action<>& animationCompleteCallBack) override;

  BOOST_DESCRIBE_CLASS(BubbleSpineController, (SpineController), (), (), ())
};
