#pragma once
#include "board/effects/particles/MultipleParticleSystemParent.h"

// Plays a one-shot effect at a world position. A missing effect is skipped.
inline void PlayParticleAt(const Ref<MultipleParticleSystemParent>& group, Vec3 position) {
  if (group) group->Play(nullptr, position);
}

// Holds one play of a shared particle group, so that its owner can stop it later.
class ParticlePlayback {
 public:
  bool IsPlaying() const { return _playId != -1; }

  // The effect follows the target. Does nothing while the previous play has not been stopped.
  void Play(const Ref<MultipleParticleSystemParent>& group, const Transform& target, Vec3 offset = {}) {
    if (IsPlaying() || !group) return;
    _group = group;
    _playId = group->Play(&target, offset);
  }

  void Stop(bool clearParticles = false) {
    if (IsPlaying() && _group) _group->Stop(_playId, clearParticles);
    _playId = -1;
  }

 private:
  Ref<MultipleParticleSystemParent> _group;
  int _playId = -1;
};
