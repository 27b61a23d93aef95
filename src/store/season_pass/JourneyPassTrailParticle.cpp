#include "store/season_pass/JourneyPassTrailParticle.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(JourneyPassTrailParticle);

bool JourneyPassTrailParticle::PlayJourneyPassTrailParticle(Vec3 from, Vec3 to, const Action<>& onComplete) {
  if (_sequence.IsActive()) {
    Log::Warning("Journey Pass Trail Particle is already playing");
    return false;
  }
  Engine::ParticleGraphic& particle = *journeyPassTrailParticle;
  Object& object = particle.GetObject();
  const bool wasActive = object.IsSetActive();
  object.SetActive(false);
  object.GetTransform().SetPosition(from);
  object.SetActive(true);
  particle.Clear();
  particle.Play();

  // It dips below its start, rises to a point beside the target and slides in from there.
  const Vec3 approach = to - Vec3(xDistFromBar, yDistFromBar, 0);
  std::vector path{from - Vec3(0, yDownFromInit, 0), approach + Vec3(0, yMiddleFromCenter, 0), approach, to};
  constexpr float Slide = 1.25f, Pause = 0.25f;
  const float distance = Distance(from, to), whole = distance + Slide;
  const float seconds = distance / whole * (speed > 0 ? std::min(whole / speed, durationCap) : durationCap);
  const auto putAway = [&particle, wasActive] {
    particle.Stop();
    particle.GetObject().SetActive(wasActive);
  };
  _sequence = Engine::Tweens::NewSequence()
                  .Append(Engine::Tweens::Path(object, std::move(path), seconds, Engine::PathShape::Smooth, 5))
                  .AppendInterval(Pause)
                  .OnComplete(this, [onComplete] { onComplete(); })
                  .OnKill(&particle, putAway);
  return true;
}
