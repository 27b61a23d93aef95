/*
 * Registers InvaderObstacle as an engine component; its behaviour all comes from Obstacle.
 */
#include "board/obstacles/InvaderObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(InvaderObstacle);
