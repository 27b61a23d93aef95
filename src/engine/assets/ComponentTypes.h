#pragma once
#include <string_view>

#include "engine/objects/Component.h"

namespace Engine {

// Returns the registered component type with this name, or null.
ComponentType* FindComponentType(std::string_view name);

}  // namespace Engine
