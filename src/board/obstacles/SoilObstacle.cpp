/*
 * Registers SoilObstacle as an engine component; its behaviour all comes from Obstacle.
 */
#include "board/obstacles/SoilObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(SoilObstacle);
