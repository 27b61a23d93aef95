#pragma once
#include "engine/data/Record.h"

namespace ObjectExtensions {

// Of anything that is described. The copy shares nothing with the original but assets.
template <class T>
T Copy(const T& value) {
  return Engine::DeepCopy(value);
}

}  // namespace ObjectExtensions
