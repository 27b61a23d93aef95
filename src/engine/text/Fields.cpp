// Registers the text components for use in templates.
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Label.h"
#include "engine/text/WorldLabel.h"

namespace Engine {

ENGINE_COMPONENT(Label);
ENGINE_COMPONENT(WorldLabel);

}  // namespace Engine
