/*
 * Clears every particle system that a UI particle graphic lists, handing the choice about children
 * to each.
 */
#pragma once
#include "engine/particles/ParticleGraphic.h"
#include "engine/particles/ParticleSystem.h"

namespace UIParticleExtensions {

inline void Clear(const Engine::ParticleGraphic& uiParticle, bool withChildren) {
  for (Engine::ParticleSystem* system : uiParticle.Systems()) system->Clear(withChildren);
}

}  // namespace UIParticleExtensions
