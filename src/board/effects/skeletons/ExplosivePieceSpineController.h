#pragma once
#include "board/effects/skeletons/SpineController.h"

// Crackles with each pop of its clip.
class ExplosivePieceSpineController : public SpineController {
 protected:
  void OnTrackEntryEvent(const Engine::SkeletonEntry& entry, const Engine::AnimationEvent& event) override;

  BOOST_DESCRIBE_CLASS(ExplosivePieceSpineController, (SpineController), (), (), ())
};
