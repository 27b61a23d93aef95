#pragma once
#include "board/obstacles/Obstacle.h"

// Hands out a pie for each hit until its mission is done. It does not yet: it stands in the way like any obstacle.
class DestroyableCollectionTarget : public Obstacle {
  BOOST_DESCRIBE_CLASS(DestroyableCollectionTarget, (Obstacle), (), (), ())
};
