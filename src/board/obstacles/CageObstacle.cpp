#include "board/obstacles/CageObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(CageObstacle);
