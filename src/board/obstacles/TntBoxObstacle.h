#pragma once
#include "board/obstacles/Obstacle.h"

// Blasts the board when all its dynamite burns. It does not yet: it stands in the way like any obstacle.
class TntBoxObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(TntBoxObstacle, (Obstacle), (), (), ())
};
