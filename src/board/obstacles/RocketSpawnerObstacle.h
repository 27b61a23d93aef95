#pragma once
#include "board/obstacles/Obstacle.h"

// Fires rockets with every third hit. It does not yet: it stands in the way like any obstacle.
class RocketSpawnerObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(RocketSpawnerObstacle, (Obstacle), (), (), ())
};
