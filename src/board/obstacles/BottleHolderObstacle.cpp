/*
 * Registers the component; its behaviour comes entirely from Obstacle.
 */
#include "board/obstacles/BottleHolderObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(BottleHolderObstacle);
