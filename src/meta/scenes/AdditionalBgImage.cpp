/*
 * Registers AdditionalBgImage with the engine as a component.
 */
#include "meta/scenes/AdditionalBgImage.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(AdditionalBgImage);
