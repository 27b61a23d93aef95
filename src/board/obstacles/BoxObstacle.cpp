/*
 * Registers the component, which behaves just as Obstacle does.
 */
#include "board/obstacles/BoxObstacle.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(BoxObstacle);
