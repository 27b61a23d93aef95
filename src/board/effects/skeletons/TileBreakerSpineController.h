#pragma once
#include "board/effects/skeletons/SpineController.h"
#include "engine/particles/ParticleSystem.h"

// The hammer that breaks one tile.
class TileBreakerSpineController : public SpineController {
 public:
  Ref<Engine::ParticleSystem> hammerHitParticle;  // set by its template

  void PlayFx(Vec3 position) override;  // plays the hit effect

  BOOST_DESCRIBE_CLASS(TileBreakerSpineController, (SpineController), (hammerHitParticle), (), ())
};
