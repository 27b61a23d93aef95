#include "meta/scenes/MetaSceneManager.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(MetaSceneManager);
