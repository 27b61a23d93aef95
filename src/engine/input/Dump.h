#pragma once
#include <string>

#include "engine/data/JsonValue.h"

namespace Engine {

class Object;

// Adds a member to the JSON dump of the game's visible state, which scripts write. Declare it beside the code it
// describes:
//
//   static const Engine::DumpPart board("board", [] { return Engine::JsonValue(...); });
struct DumpPart {
  DumpPart(const char* name, JsonValue (*make)());
};

JsonValue DumpGame();
std::string DumpText();  // the dump with one entry per line

// The object's visible rectangle as [x, y, width, height], from the upper left of the screen; null when it is not
// visible.
JsonValue DumpPlace(const Object& object);

}  // namespace Engine
