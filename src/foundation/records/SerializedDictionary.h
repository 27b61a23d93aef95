#pragma once
#include "engine/base/OrderedMap.h"

// A dictionary in an asset. It keeps the file's order, and a duplicate key keeps its last value.
template <class Key, class Value>
using SerializedDictionary = Engine::OrderedMap<Key, Value>;

namespace Engine {
class Sprite;
}

namespace Game::Common {
using IntFloatDictionary = SerializedDictionary<int, float>;
using IntSpriteDictionary = SerializedDictionary<int, Engine::Sprite>;
}  // namespace Game::Common
