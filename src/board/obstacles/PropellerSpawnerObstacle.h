#pragma once
#include "board/obstacles/Obstacle.h"

// Sends off a propeller with every third hit. It does not yet: it stands in the way like any obstacle.
class PropellerSpawnerObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(PropellerSpawnerObstacle, (Obstacle), (), (), ())
};
