#pragma once
#include "board/obstacles/Obstacle.h"

// Opens its door hit by hit. It does not yet: it stands in the way like any obstacle.
class VaultObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(VaultObstacle, (Obstacle), (), (), ())
};
