// What templates can say of texts.
#include "engine/data/RegisterComponent.h"
#include "engine/text/Label.h"
#include "engine/text/WorldLabel.h"

namespace Engine {

ENGINE_COMPONENT(Label);
ENGINE_COMPONENT(WorldLabel);

}  // namespace Engine
