#pragma once
#include "board/obstacles/Obstacle.h"

// Has four lights, each lit from its own side. It does not yet: it stands in the way like any obstacle.
class LightPanelObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(LightPanelObstacle, (Obstacle), (), (), ())
};
