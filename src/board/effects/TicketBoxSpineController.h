#pragma once
#include "board/effects/SpineController.h"

// A ticket flies out in front of everything, and the box stays behind on the board.
class TicketBoxSpineController : public SpineController {
 public:
  void PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float startDelay,
                     ::SpinePlayAnimationType continueIdlePlayAnimationType, float startFrame,
                     const Action<>& animationCompleteCallBack) override;

 protected:
  void OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry) override;

 private:
  void Start(::SpinePlayAnimationType type, float startFrame);

  BOOST_DESCRIBE_CLASS(TicketBoxSpineController, (SpineController), (), (), ())
};
