#pragma once
#include "board/effects/skeletons/SpineController.h"

// A ticket flies out in front of everything, and the box stays behind on the board.
class TicketBoxSpineController : public SpineController {
 public:
  void OnSentBackToPool() override;

 protected:
  void ArrangeFor(::SpinePlayAnimationType type) override;
  void OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry) override;

  BOOST_DESCRIBE_CLASS(TicketBoxSpineController, (SpineController), (), (), ())
};
