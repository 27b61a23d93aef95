#pragma once
#include "board/obstacles/Obstacle.h"

// One tile of a patch that breaks as a whole. It does not yet: it stands in the way like any obstacle.
class SoilObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(SoilObstacle, (Obstacle), (), (), ())
};
