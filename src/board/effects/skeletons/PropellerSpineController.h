#pragma once
#include "board/effects/skeletons/SpineController.h"

// The skeleton of a propeller piece: it pops up, turns slowly, and spins from time to time.
class PropellerSpineController : public SpineController {
 public:
  void UpdateSkin(const std::string& skinName) override;
  void PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float startDelay,
                     ::SpinePlayAnimationType continueIdlePlayAnimationType, float startFrame,
                     const Action<>& animationCompleteCallBack) override;
  void FinishScaleTween() override;
  void OnSentBackToPool() override;

 private:
  void PlayLoopingIdleAnimations();
  void PlaySpin();

  Engine::Tween _propellerScaleTween, _idleDelayTween;
  Vec3 _originalScale{1, 1, 1};
  float _animationStartFrame = 0;

  BOOST_DESCRIBE_CLASS(PropellerSpineController, (SpineController), (), (), ())
};
