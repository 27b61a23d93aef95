#include "board/effects/background/BoardVisual.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(BoardVisual);
