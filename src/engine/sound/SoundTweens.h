/*
 * Tweens the volume field of a source, which Sounds::Step turns into gain.
 */
#pragma once
#include "engine/sound/SoundSource.h"
#include "engine/tween/Tweens.h"

namespace Engine::Tweens {

inline Tween Fade(SoundSource& source, float volume, float seconds) {
  return To(&source, &SoundSource::volume, volume, seconds);
}

}  // namespace Engine::Tweens
