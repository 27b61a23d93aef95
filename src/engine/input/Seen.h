#pragma once
#include <optional>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

class Object;

// Where a player sees an object: in units of the screen, counted from its lower left like touches. None when it is
// hidden, faded out, cut off or beside the screen. What has no size of its own is a point.
std::optional<Rect> SeenRect(const Object& object);

// Where a finger reaches the object, and not something that lies over it.
std::optional<Vec2> TouchablePoint(const Object& object);

// All objects that are active, by their name or the end of their path; the topmost of an interface first.
// When no path ends like that, "Screen/button" also finds a button at any depth below the screen.
std::vector<Object*> FindActive(std::string_view name);

}  // namespace Engine
