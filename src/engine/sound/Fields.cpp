// Registers the sound components for use in templates.
#include "engine/assets/RegisterComponent.h"
#include "engine/sound/SoundSource.h"

namespace Engine {

ENGINE_COMPONENT(SoundSource);

}  // namespace Engine
