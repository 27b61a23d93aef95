#pragma once
#include "engine/base/Describe.h"
#include "engine/draw/Sprite.h"
#include "foundation/managers/Singleton.h"

// The place that the player builds. There is none yet, only the picture behind a level.
class MetaSceneManager : public Singleton<MetaSceneManager> {
 public:
  static void CheckForInitializeAfterLoad() {}
  static bool CanEarnStar() { return true; }
  static bool CanPlayStarAnimation() { return true; }  // stars are won and spent
  Engine::Sprite GetCurrentMetaSceneInGameBackgroundSprite() const { return Engine::Sprite::Find("scenes/level"); }

  BOOST_DESCRIBE_CLASS(MetaSceneManager, (Component), (), (), ())
};
