/*
 * Registers MissionElementInGameAnimController with the engine as a component type.
 */
#include "board/effects/MissionElementInGameAnimController.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(MissionElementInGameAnimController);
