#include "board/hints/HintFx.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(HintFx);
