/*
 * Registers TntBoxObstacle as an engine component; its behaviour all comes from Obstacle.
 */
#include "board/obstacles/TntBoxObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(TntBoxObstacle);
