#pragma once
#include "engine/base/OrderedMap.h"

// Tables in assets: a key that is given twice keeps its last value, and the order of the file stays.
template <class Key, class Value>
using SerializedDictionary = Engine::OrderedMap<Key, Value>;

namespace Engine {
class Sprite;
}

namespace Game::Common {
using IntFloatDictionary = SerializedDictionary<int, float>;
using IntSpriteDictionary = SerializedDictionary<int, Engine::Sprite>;
}  // namespace Game::Common
