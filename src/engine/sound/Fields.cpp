// Registers the sound components for use in templates.
#include "engine/data/RegisterComponent.h"
#include "engine/sound/SoundSource.h"

namespace Engine {

ENGINE_COMPONENT(SoundSource);

}  // namespace Engine
