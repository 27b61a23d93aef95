/*
 * Holds the board's camera in one static reference, reachable without an instance.
 */
#pragma once
#include "engine/draw/Camera.h"
#include "foundation/Names.h"

class CameraManager {
 public:
  static inline Ref<Engine::Camera> BoardCamera;
};
