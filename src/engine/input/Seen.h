#pragma once
#include <optional>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

class Object;

// The visible rectangle of an object in screen units from the lower left. Empty when the object is hidden, transparent,
// clipped or off screen. An object without a size gives a point.
std::optional<Rect> SeenRect(const Object& object);

// A screen position at which a touch hits the object and nothing that covers it.
std::optional<Vec2> TouchablePoint(const Object& object);

// The active objects with this name or end of their path, the topmost UI object first.
// When no path ends like that, "Screen/button" also finds a button at any depth below the screen.
std::vector<Object*> FindActive(std::string_view name);

}  // namespace Engine
