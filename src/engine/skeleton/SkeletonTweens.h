/*
 * Builds a tween that reads and writes a skeleton's timeScale through a pointer, with the
 * skeleton's component as its target.
 */
#pragma once
#include "engine/objects/Component.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/tween/Tweens.h"

namespace Engine::Tweens {

inline Tween TimeScale(Skeleton& skeleton, float scale, float seconds) {
  Skeleton* changed = &skeleton;
  return To(
      &skeleton.GetComponent(), [changed] { return changed->timeScale; },
      [changed](float value) { changed->timeScale = value; }, scale, seconds);
}

}  // namespace Engine::Tweens
