#include "board/obstacles/RoadBlockObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(RoadBlockObstacle);
