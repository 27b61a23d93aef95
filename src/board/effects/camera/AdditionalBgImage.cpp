/*
 * Registers the component that gives access to an extra picture.
 */
#include "board/effects/camera/AdditionalBgImage.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(AdditionalBgImage);
