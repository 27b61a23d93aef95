#pragma once
#include "engine/data/Record.h"

namespace ObjectExtensions {

// Deep-copies any described type. The copy shares only assets with the original.
template <class T>
T Copy(const T& value) {
  return Engine::DeepCopy(value);
}

}  // namespace ObjectExtensions
