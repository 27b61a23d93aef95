#pragma once
#include "board/obstacles/Obstacle.h"

// Hands out a ticket for each hit until its mission is done. It does not yet: it stands in the way like any obstacle.
class TicketBoxObstacle : public Obstacle {
  BOOST_DESCRIBE_CLASS(TicketBoxObstacle, (Obstacle), (), (), ())
};
