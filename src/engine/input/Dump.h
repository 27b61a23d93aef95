#pragma once
#include <string>

#include "engine/data/JsonValue.h"

namespace Engine {

class Object;

// What a player could know of the game at this moment, for scripts and for whoever reads what they find. Each part of
// the game adds its own beside its code:
//
//   static const Engine::DumpPart board("board", [] { return Engine::JsonValue(...); });
struct DumpPart {
  DumpPart(const char* name, JsonValue (*make)());
};

JsonValue DumpGame();
std::string DumpText();  // the same, one thing a line

// For parts: where the object is seen, [x, y, width, height] in units of the screen from its upper left; null when it
// is not.
JsonValue DumpPlace(const Object& object);

}  // namespace Engine
