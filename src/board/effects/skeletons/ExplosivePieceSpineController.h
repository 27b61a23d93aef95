#pragma once
#include "board/effects/skeletons/SpineController.h"

// The skeleton of an explosive piece, which plays a sound for each pop of its clip.
class ExplosivePieceSpineController : public SpineController {
 protected:
  void OnTrackEntryEvent(const Engine::SkeletonEntry& entry, const Engine::AnimationEvent& event) override;

  BOOST_DESCRIBE_CLASS(ExplosivePieceSpineController, (SpineController), (), (), ())
};
