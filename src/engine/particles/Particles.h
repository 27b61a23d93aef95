#pragma once
#include <vector>

#include "engine/frame/Loop.h"

namespace Engine {

class ParticleSystem;

// Steps the particle systems that are playing or have live particles.
class Particles : public Service {
 public:
  explicit Particles(Loop& loop);
  static Particles& Current() { return Loop::Of<Particles>(); }

  int AwakeCount() const { return static_cast<int>(_awake.size()); }

 private:
  friend class ParticleSystem;
  void Step();

  std::vector<ParticleSystem*> _awake;
};

}  // namespace Engine
