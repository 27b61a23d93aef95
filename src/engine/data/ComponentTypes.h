#pragma once
#include <string_view>

#include "engine/objects/Component.h"

namespace Engine {

// A registered class of components; none when there is no such name.
ComponentType* FindComponentType(std::string_view name);

}  // namespace Engine
