#pragma once
#include "board/obstacles/Obstacle.h"

// Lays clouds on the board when it is hit. It does not yet: it stands in the way like any obstacle.
class CloudMakerObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(CloudMakerObstacle, (Obstacle), (), (), ())
};
