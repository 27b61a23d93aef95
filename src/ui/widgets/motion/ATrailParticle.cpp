/*
 * Flies a particle along a smooth path and returns the sequence that runs the flight. The flight
 * time follows from distance and speed up to a cap. Killing the sequence stops the particle and
 * restores the active state it had before.
 */
#include "ui/widgets/motion/ATrailParticle.h"

#include <algorithm>

#include "engine/tween/Tweens.h"

float ATrailParticle::SecondsPerUnit(float distance) const {
  // A distance of 9.75 makes 11 with the slide; at speed 11 that is 1 second, or 1/11 second a
  // unit.
  const float whole = distance + Slide;
  return (speed > 0 ? std::min(durationCap, whole / speed) : durationCap) / whole;
}

Engine::Sequence ATrailParticle::Fly(Engine::ParticleGraphic& particle, Vec3 from, Vec3 to) const {
  Object& object = particle.GetObject();
  const bool wasActive = object.IsSetActive();
  // Moved while inactive and cleared afterwards, so that no trail joins the old place to the new
  // start.
  object.SetActive(false);
  object.GetTransform().SetPosition(from);
  object.SetActive(true);
  particle.Clear();
  particle.Play();

  // It dips below its start, rises to a point beside the target and slides in from there.
  const Vec3 approach = to - Vec3(xDistFromBar, yDistFromBar, 0);
  std::vector path{from - Vec3(0, yDownFromInit, 0), approach + Vec3(0, yMiddleFromCenter, 0), approach, to};
  const float distance = Distance(from, to);
  const auto putAway = [&particle, wasActive] {
    particle.Stop();
    particle.GetObject().SetActive(wasActive);
  };
  return Engine::Tweens::NewSequence()
      .Append(Engine::Tweens::Path(object, std::move(path), SecondsPerUnit(distance) * distance,
                                   Engine::PathShape::Smooth, 5))
      .OnKill(&particle, putAway);
}
