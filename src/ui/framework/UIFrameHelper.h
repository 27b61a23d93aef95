#pragma once
#include "engine/draw/Camera.h"
#include "foundation/Names.h"

// Where the board meets the screens over it.
class UIFrameHelper {
 public:
  static inline Ref<Engine::Camera> UICamera;

  static Vec3 GetWorldToUIPosition(Vec3 worldPosition) { return worldPosition; }
  static Object* GetUIFrameAnimContainer() { return nullptr; }
};
