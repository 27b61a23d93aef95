#pragma once
#include "engine/base/Life.h"

// The owner of callbacks that must run even when the screen or manager that has sent the request is gone.
inline const Engine::Tracked* StaticOwner() {
  static const Engine::Tracked owner;
  return &owner;
}
