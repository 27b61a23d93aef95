#include "board/effects/VisualEffectTimeScale.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(VisualEffectTimeScale);
