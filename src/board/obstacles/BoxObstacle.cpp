#include "board/obstacles/BoxObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(BoxObstacle);
