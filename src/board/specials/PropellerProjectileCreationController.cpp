/*
 * Registers the poolable creation controller as a component with the engine.
 */
#include "board/specials/PropellerProjectileCreationController.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(PropellerProjectileCreationController);
