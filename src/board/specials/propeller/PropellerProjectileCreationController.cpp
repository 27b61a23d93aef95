/*
 * Registers the component with the engine; its behaviour is inline in its header.
 */
#include "board/specials/propeller/PropellerProjectileCreationController.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(PropellerProjectileCreationController);
