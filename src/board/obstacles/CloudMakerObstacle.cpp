#include "board/obstacles/CloudMakerObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(CloudMakerObstacle);
