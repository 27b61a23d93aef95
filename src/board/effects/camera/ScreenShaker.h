#pragma once
#include "engine/draw/Camera.h"
#include "foundation/Names.h"

// Shakes the board when something big goes off. A stronger shake interrupts a weaker one, which never interrupts it.
// Each ends with the camera where the board wants it.
class ScreenShaker {
 public:
  static void ScreenShakeLow(Engine::Camera& boardCamera);
  static void ScreenShakeMedium(Engine::Camera& boardCamera);
  static void ScreenShakeHigh(Engine::Camera& boardCamera);

  // While a super power drives over the board.
  static void RowBreakerScreenShake(Engine::Camera& boardCamera);
  static void ColumnBreakerScreenShake(Engine::Camera& boardCamera);
  static void StopSuperPowerScreenShake();

  static void ShakeScreenUI(Engine::Camera& uiCamera);

  // Shakes are kept to be played again, but only as long as the camera stays where it was.
  static void ResetAllShakeTweens(Vec3 cameraPosition, bool isHardReset);
  static void ResetStaticVariables();
};
