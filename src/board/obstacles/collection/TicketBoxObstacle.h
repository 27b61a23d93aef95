#pragma once
#include "board/obstacles/collection/CollectionObstacle.h"

// Gives one ticket per hit. It closes when the ticket mission is done and stays on the board.
class TicketBoxObstacle : public CollectionObstacle {
 public:
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void DisableItem() override;

 private:
  void PlayOnSkeleton(SpinePlayAnimationType clip, const Action<>& onComplete);

  BOOST_DESCRIBE_CLASS(TicketBoxObstacle, (CollectionObstacle), (), (), ())
};
