/*
 * Flies one trail at a time: a request made while the stored sequence is active is refused with a
 * warning.
 */
#include "store/season_pass/JourneyPassTrailParticle.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(JourneyPassTrailParticle);

bool JourneyPassTrailParticle::PlayJourneyPassTrailParticle(Vec3 from, Vec3 to, const Action<>& onComplete) {
  if (_sequence.IsActive()) {
    Log::Warning("Journey Pass Trail Particle is already playing");
    return false;
  }
  // The callback comes a quarter of a second after the trail has landed.
  constexpr float Pause = 0.25f;
  _sequence =
      Fly(*journeyPassTrailParticle, from, to).AppendInterval(Pause).OnComplete(this, [onComplete] { onComplete(); });
  return true;
}
