/*
 * Registers BoardVisual with the engine as a component type.
 */
#include "board/effects/BoardVisual.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(BoardVisual);
