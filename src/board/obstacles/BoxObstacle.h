#pragma once
#include "board/obstacles/Obstacle.h"

// The obstacle class for boxes of every size and colour, and for what obstacle spawners leave behind.
class BoxObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(BoxObstacle, (Obstacle), (), (), ())
};
