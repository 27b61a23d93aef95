#pragma once
#include "board/obstacles/Obstacle.h"

// Sets an item free when it breaks. It does not yet: it stands in the way like any obstacle.
class CageObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(CageObstacle, (Obstacle), (), (), ())
};
