#include "meta/scenes/AdditionalBgImage.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(AdditionalBgImage);
