/*
 * Registers PropellerSpawnerObstacle as an engine component; its behaviour all comes from
 * Obstacle.
 */
#include "board/obstacles/PropellerSpawnerObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(PropellerSpawnerObstacle);
