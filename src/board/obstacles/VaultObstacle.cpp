#include "board/obstacles/VaultObstacle.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(VaultObstacle);
