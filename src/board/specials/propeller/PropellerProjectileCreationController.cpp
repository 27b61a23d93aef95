#include "board/specials/propeller/PropellerProjectileCreationController.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(PropellerProjectileCreationController);
