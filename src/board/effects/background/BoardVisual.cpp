/*
 * Registers the marker component with the engine; it adds no behaviour.
 */
#include "board/effects/background/BoardVisual.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(BoardVisual);
