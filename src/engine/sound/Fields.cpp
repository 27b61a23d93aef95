// What templates can say of sounds.
#include "engine/data/RegisterComponent.h"
#include "engine/sound/SoundSource.h"

namespace Engine {

ENGINE_COMPONENT(SoundSource);

}  // namespace Engine
