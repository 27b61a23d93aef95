/*
 * Registers RocketSpawnerObstacle as an engine component; its behaviour all comes from Obstacle.
 */
#include "board/obstacles/RocketSpawnerObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(RocketSpawnerObstacle);
