#pragma once
#include "board/obstacles/Obstacle.h"

// Bars some cells with an arm that each hit draws in. It does not yet: it stands in the way like any obstacle.
class RoadBlockObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(RoadBlockObstacle, (Obstacle), (), (), ())
};
