/*
 * Registers VisualEffectTimeScale with the engine as a component type.
 */
#include "board/effects/VisualEffectTimeScale.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(VisualEffectTimeScale);
