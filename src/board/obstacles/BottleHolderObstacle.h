#pragma once
#include "board/obstacles/Obstacle.h"

// Holds bottles that break by their colours. It does not yet: it stands in the way like any obstacle.
class BottleHolderObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(BottleHolderObstacle, (Obstacle), (), (), ())
};
