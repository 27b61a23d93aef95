#pragma once
#include "board/effects/skeletons/SpineController.h"

// The skeleton of a ticket box. A ticket flies out on the UI layer while the box stays on the board.
class TicketBoxSpineController : public SpineController {
 public:
  void OnSentBackToPool() override;

 protected:
  void ArrangeFor(::SpinePlayAnimationType type) override;
  void OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry) override;

  BOOST_DESCRIBE_CLASS(TicketBoxSpineController, (SpineController), (), (), ())
};
