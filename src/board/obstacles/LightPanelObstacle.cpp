/*
 * Registers LightPanelObstacle as an engine component; its behaviour all comes from Obstacle.
 */
#include "board/obstacles/LightPanelObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(LightPanelObstacle);
