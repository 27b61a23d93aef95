/*
 * Registers TicketBoxObstacle as an engine component; its behaviour all comes from Obstacle.
 */
#include "board/obstacles/TicketBoxObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(TicketBoxObstacle);
