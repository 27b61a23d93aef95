#pragma once
#include "engine/draw/Sprite.h"

// The pictures of rewards and missions; none as yet.
class RewardSpriteManager {
 public:
  static void Initialize() {}
  static Engine::Sprite GetEngagedRocketSprite() { return {}; }
};
