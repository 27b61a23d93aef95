#pragma once
#include "board/obstacles/Obstacle.h"

// Spreads in every turn in which it is left alone. It does not yet: it stands in the way like any obstacle.
class InvaderObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(InvaderObstacle, (Obstacle), (), (), ())
};
