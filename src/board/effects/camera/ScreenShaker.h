#pragma once
#include "engine/draw/Camera.h"
#include "foundation/Names.h"

// Shakes the board camera for explosions. A stronger shake interrupts a weaker one, but not the other way round. Every
// shake ends with the camera at its rest position.
class ScreenShaker {
 public:
  static void ScreenShakeLow(Engine::Camera& boardCamera);
  static void ScreenShakeMedium(Engine::Camera& boardCamera);
  static void ScreenShakeHigh(Engine::Camera& boardCamera);

  // These run while a super power sweeps over the board.
  static void RowBreakerScreenShake(Engine::Camera& boardCamera);
  static void ColumnBreakerScreenShake(Engine::Camera& boardCamera);
  static void StopSuperPowerScreenShake();

  // Shake tweens are cached for reuse, but only as long as the camera's rest position stays the same.
  static void ResetAllShakeTweens(Vec3 cameraPosition, bool isHardReset);
  static void ResetStaticVariables();
};
