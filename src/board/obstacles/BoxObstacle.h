#pragma once
#include "board/obstacles/Obstacle.h"

// Boxes of every size and colour, and what obstacle spawners leave.
class BoxObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(BoxObstacle, (Obstacle), (), (), ())
};
