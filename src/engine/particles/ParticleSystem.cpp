/*
 * Runs the life of a particle system: playing, emitting, moving and retiring particles.
 * Particles::Step steps each awake system; there Advance first moves the existing particles and
 * drops the expired ones, then Run moves the system's clock on and passes each stretch of it to
 * EmitBetween, which emits through Spawn. A system that neither plays nor has particles leaves the
 * awake list until Play or Emit wakes it. Places, speeds and sizes are kept in particle space,
 * into which MakeSpawnTransform converts.
 */
#include "engine/particles/ParticleSystem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/frame/Time.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/particles/Particles.h"
#include "engine/particles/RandomUnit.h"

namespace Engine {

ENGINE_COMPONENT(ParticleSystem);

namespace {
constexpr float TimeTolerance = 1e-4f;  // for rounding errors in sums of frame times
// Derives another random number from 0 to 1 from a particle's own.
float DeriveRandom(float random, float salt) { return random * salt - std::floor(random * salt); }
}  // namespace

struct ParticleSystem::Forces {
  float Seconds;
  Vec2 Gravity;
  bool HasVelocity, Rotates, Limits;
  Vec2 Right, Up;  // the system's axes, for the velocity over lifetime
  float Limit, Retention;
};

template <class F>
void ParticleSystem::WithChildren(bool withChildren, F act) {
  if (!withChildren) return act(*this);
  for (ParticleSystem* system : GetObject().GetAllInChildren<ParticleSystem>(true)) act(*system);
}

void ParticleSystem::Play(bool withChildren) {
  WithChildren(withChildren, [](ParticleSystem& system) { system.PlayWithoutChildren(); });
}
void ParticleSystem::Pause(bool withChildren) {
  WithChildren(withChildren, [](ParticleSystem& system) { system._isPaused = system.IsAlive(); });
}
void ParticleSystem::Stop(bool withChildren) {
  WithChildren(withChildren, [](ParticleSystem& system) { system._isPlaying = system._isPaused = false; });
}
void ParticleSystem::Clear(bool withChildren) {
  WithChildren(withChildren, [](ParticleSystem& system) {
    system._particles.clear();
    system._trails.clear();
  });
}
void ParticleSystem::StopAndClear(bool withChildren) {
  Stop(withChildren);
  Clear(withChildren);
}

void ParticleSystem::PlayWithoutChildren() {
  if (!IsEnabled()) return;
  // A system that was paused after its duration was over, with particles left, only resumes; it
  // does not start again.
  const bool resumes = _isPlaying || (_isPaused && IsAlive());
  _isPaused = false;
  if (resumes) return;
  _isPlaying = true;
  _time = -startDelay.At(0, RandomUnit());
  _pendingByTime = _pendingByDistance = 0;
  // Forgets the last place, so that a move made while stopped emits nothing over distance.
  _hasPlace = false;
  WakeUp();
  if (!prewarm || !looping) return;
  _time = 0;
  constexpr float PrewarmStep = 1.0f / 30;
  // Covers the longest lifetime as well as the duration: with a duration of 1 and lifetimes up to
  // 3, it simulates about 3 seconds within this call.
  for (float ran = 0; ran < std::max(duration, startLifetime.High()); ran += PrewarmStep) {
    Advance(PrewarmStep);
    Run(PrewarmStep);
  }
}

void ParticleSystem::OnSwitched(bool enabled) {
  if (enabled) {
    _graphic = GetObject().GetInParents<ParticleGraphic>();
    if (playsWhenEnabled) PlayWithoutChildren();
    return;
  }
  StopAndClear(false);
  if (!_isAwake) return;
  // Particles would otherwise go on stepping a system that is switched off. FallAsleep leaves the
  // list alone, so its caller must remove the system.
  if (Particles* service = _service.Get()) std::erase(service->_awake, this);
  FallAsleep();
}

// Only awake systems are stepped and drawn.
void ParticleSystem::WakeUp() {
  if (_isAwake) return;
  _isAwake = true;
  _service = Particles::Current();
  _service->_awake.push_back(this);
  if (!_graphic) Renderer::OnSwitched(true);
}

void ParticleSystem::FallAsleep() {
  _isAwake = false;
  if (!_graphic) Renderer::OnSwitched(false);
}

Particles::Particles(Loop& loop) : Service(loop) { loop.In(Phase::Followers).Add(this, &Particles::Step); }

void Particles::Step() {
  std::size_t kept = 0;
  // Compacts the list in place. The list does not grow meanwhile: a step spawns only into its own
  // system, for which WakeUp returns at once.
  for (ParticleSystem* system : _awake)
    if (system->Step(Time::Delta()))
      _awake[kept++] = system;
    else
      system->FallAsleep();
  _awake.resize(kept);
}

bool ParticleSystem::Step(float seconds) {
  seconds *= simulationSpeed;
  if (_isPaused || seconds <= 0) return IsAlive();
  // Spawn already moves new particles to their age, so emitting before this call would move them
  // twice.
  Advance(seconds);
  if (_isPlaying) Run(seconds);
  return IsAlive();
}

Matrix ParticleSystem::SystemToWorld() const {
  const Matrix& place = GetTransform().ToWorld();
  const ParticleGraphic* graphic = _graphic.Get();
  if (!graphic) return place;
  return {place.X * graphic->scale, place.Y * graphic->scale, place.Z * graphic->scale, place.Origin};
}

Matrix ParticleSystem::ParticlesToWorld() const {
  switch (space) {
    case ParticleSpace::Local: return SystemToWorld();
    case ParticleSpace::Custom: return customSpace ? customSpace->GetTransform().ToWorld() : Matrix();
    default: return {};
  }
}

Vec3 ParticleSystem::ToParticleSpace(Vec3 world) const {
  return space == ParticleSpace::World ? world : ParticlesToWorld().Inverse().Point(world);
}

ParticleSystem::SpawnTransform ParticleSystem::MakeSpawnTransform() const {
  SpawnTransform at{{}, {1, 1}, 0};
  if (space == ParticleSpace::Local) return at;
  at.Place = space == ParticleSpace::World ? SystemToWorld() : ParticlesToWorld().Inverse() * SystemToWorld();
  // Particles are drawn relative to particle space, not to the system, so each one must take the
  // system's scale and turn along at birth.
  at.Scale = {Length(Vec2(at.Place.X)), Length(Vec2(at.Place.Y))};
  at.Angle = std::atan2(at.Place.X.y, at.Place.X.x) * RadiansToDegrees;
  return at;
}

ParticleSystem::Forces ParticleSystem::MakeForces(float seconds) const {
  Forces forces{seconds,
                {},
                !velocityOverLifetime.x.IsZero() || !velocityOverLifetime.y.IsZero(),
                !rotationOverLifetime.IsZero(),
                speedLimit.isOn,
                {},
                {},
                0,
                1};
  if (gravity == 0 && !forces.HasVelocity && !forces.Limits) return forces;
  const SpawnTransform at = MakeSpawnTransform();
  const Vec2 down =
      space == ParticleSpace::World ? Vec2(0, -1) : Vec2(ParticlesToWorld().Inverse().Direction({0, -1, 0}));
  // The inverse may scale as well as turn, so the direction is normalized and the strength is
  // converted with the system's own scale.
  forces.Gravity = Normalized(down) * (gravity * at.Scale.y);
  forces.Right = Vec2(at.Place.X) * velocityOverLifetime.multiplier.x;
  forces.Up = Vec2(at.Place.Y) * velocityOverLifetime.multiplier.y;
  forces.Limit = speedLimit.speed * at.Scale.x;
  // Makes damping independent of the step length: 0.1 over 1/30 s is 0.9 squared, so 0.81 of the
  // excess speed is left.
  forces.Retention = std::pow(1 - Clamp01(speedLimit.damping), seconds * 60);
  return forces;
}

void ParticleSystem::Move(Particle& particle, float seconds, const Forces& forces) const {
  particle.Age += seconds;
  particle.Speed += forces.Gravity * seconds;
  if (forces.Limits) {
    const float speed = Length(particle.Speed), above = speed - forces.Limit;
    // Spawn shares one set of forces among particles of different ages. For a shorter time the
    // loss is scaled linearly, which saves a power for each particle: if a full step keeps 0.81,
    // half of it keeps 0.905.
    const float retention =
        seconds == forces.Seconds ? forces.Retention : 1 - (1 - forces.Retention) * seconds / forces.Seconds;
    if (above > 0) particle.Speed *= (forces.Limit + above * retention) / speed;
  }
  // A copy, so that the velocity over lifetime does not add up from step to step.
  Vec2 speed = particle.Speed;
  const float time = particle.Age / particle.Lifetime;
  if (forces.HasVelocity)
    speed += forces.Right * velocityOverLifetime.x.At(time, particle.RandomValue) +
             forces.Up * velocityOverLifetime.y.At(time, DeriveRandom(particle.RandomValue, 17));
  particle.Place += speed * seconds;
  if (forces.Rotates) particle.Angle += rotationOverLifetime.At(time, DeriveRandom(particle.RandomValue, 31)) * seconds;
}

void ParticleSystem::Advance(float seconds) {
  if (_particles.empty()) return;
  const Forces forces = MakeForces(seconds);
  const bool hasTrails = !_trails.empty();
  std::size_t kept = 0;
  for (std::size_t i = 0; i < _particles.size(); ++i) {
    // Drops a particle before the step that would end its life, so its curves are not read past 1.
    if (_particles[i].Age + seconds > _particles[i].Lifetime - TimeTolerance) continue;
    if (kept != i) {
      _particles[kept] = _particles[i];
      if (hasTrails) _trails[kept] = _trails[i];
    }
    Move(_particles[kept], seconds, forces);
    if (hasTrails) _trails[kept].Follow(_particles[kept].Place, seconds, trail.seconds);
    ++kept;
  }
  _particles.resize(kept);
  if (hasTrails) _trails.resize(kept);
}

// Advances the system's time and emits. One step may span several loops.
void ParticleSystem::Run(float seconds) {
  // The minimum keeps the loop below from running forever when a looping system has a duration of
  // 0.
  const float length = std::max(duration, 0.01f);
  while (_isPlaying && seconds > 0) {
    // A looping system of duration 1 that is at 0.9 and runs for 0.25 s first emits from 0.9 to 1
    // with 0.15 s left, then from 0 to 0.15. During a start delay the time is negative, and the
    // stretch ends at 0.
    const float end = _time < 0 ? 0 : length;
    const bool isReached = _time + seconds >= end - TimeTolerance;
    const float to = isReached ? end : _time + seconds;
    seconds = isReached ? std::max(0.0f, seconds - (end - _time)) : 0;
    if (_time >= 0 && emission.isOn) EmitBetween(_time, to, seconds, isReached);
    // Set after emitting, since Spawn reads the start values at the time where the stretch began.
    _time = to;
    if (to < length) continue;
    _isPlaying = looping;
    _time = 0;
  }
}

// Emits the particles that are due between the system times `from` and `to`. The step ends `left` seconds after `to`.
void ParticleSystem::EmitBetween(float from, float to, float left, bool withEnd) {
  if (!emission.rateOverTime.IsZero()) {
    const float length = std::max(duration, 0.01f);
    // At 10 per second, 0.25 s give 2.5: two particles are emitted and 0.5 is carried over. Each
    // is born in the middle of its 0.125 s share, so with `left` at 0 their ages are 0.1875 and
    // 0.0625 s.
    _pendingByTime += emission.rateOverTime.At(from / length, RandomUnit()) * (to - from);
    const int count = std::max(0, static_cast<int>(_pendingByTime + TimeTolerance));
    _pendingByTime -= static_cast<float>(count);
    if (count > 0) {
      const float each = (to - from) / static_cast<float>(count);
      Spawn(MakeSpawnTransform(), count, left + each * (count - 0.5f), each);
    }
  }
  // A burst exactly at `to` waits for the next stretch, which begins there. At the end of the
  // duration the time restarts at 0 instead, so `withEnd` lets it fire now.
  for (const ParticleBurst& burst : emission.bursts)
    if (burst.time >= from && (burst.time < to || (withEnd && burst.time == to)))
      Spawn(MakeSpawnTransform(), static_cast<int>(burst.count.At(0, RandomUnit()) + 0.5f), left + to - burst.time, 0);
  if (!emission.rateOverDistance.IsZero()) EmitOverDistance(left + to - from);
}

void ParticleSystem::EmitOverDistance(float seconds) {
  SpawnTransform at = MakeSpawnTransform();
  const Vec2 now = at.Place.Origin, way = _hasPlace ? now - _lastPlace : Vec2();
  const float before = _pendingByDistance;
  // A system that shrinks to nothing moves ever farther in its own units.
  const float wanted = at.Scale.x > 0 ? emission.rateOverDistance.At(0, RandomUnit()) * Length(way) / at.Scale.x : 0;
  const float grown = std::min(wanted, static_cast<float>(maxParticles));
  _pendingByDistance += grown;
  for (int i = 1; _pendingByDistance >= 1 - TimeTolerance; ++i, --_pendingByDistance) {
    // With 0.4 pending and 1.2 grown, the first particle is due after 0.6 of the 1.2. It starts
    // halfway along the way and is half of `seconds` old.
    const float part = Clamp01((static_cast<float>(i) - before) / grown);
    at.Place.Origin = _lastPlace + way * part;
    Spawn(at, 1, seconds * (1 - part), 0);
  }
  _lastPlace = now;
  _hasPlace = true;
}

void ParticleSystem::Emit(int count) {
  if (IsEnabled()) Spawn(MakeSpawnTransform(), count, 0, 0);
}

void ParticleSystem::Emit(const EmitAt& how, int count) {
  if (!IsEnabled()) return;
  SpawnTransform at = MakeSpawnTransform();
  at.Place.Origin = how.position;
  Spawn(at, count, 0, 0, &how);
}

// Adds particles. The first is `age` seconds old, and each further one is `younger` seconds younger.
void ParticleSystem::Spawn(const SpawnTransform& at, int count, float age, float younger, const EmitAt* how) {
  count = std::min(count, maxParticles - Count());
  if (count <= 0) return;
  WakeUp();
  const Forces forces = MakeForces(std::max(age, TimeTolerance));
  const float time = Clamp01(_time / std::max(duration, 0.01f));
  const ParticleGraphic* graphic = _graphic.Get();
  for (int i = 0; i < count; ++i, age -= younger) {
    ParticleShape::Start start = shape.Draw((static_cast<float>(i) + RandomUnit()) / static_cast<float>(count));
    // Cancels the canvas scale that SystemToWorld applies, so that a mesh keeps its own size on
    // the canvas.
    if (shape.kind == ShapeKind::Mesh && graphic) start.Place = start.Place / graphic->scale;
    Particle born;
    born.Place = at.Place.Point(start.Place);
    born.Speed = Vec2(at.Place.Direction(start.Direction)) * startSpeed.At(time, RandomUnit());
    const float size = startSize.At(time, RandomUnit());
    born.Size = Vec2(size, startSizeY ? startSizeY->At(time, RandomUnit()) : size) * at.Scale;
    // Sets the width and keeps the proportions: a 2 by 1 particle with a wanted size of 4 becomes
    // 4 by 2. A size of 0 has no proportions to scale.
    if (how && how->startSize && size != 0) born.Size *= *how->startSize / size;
    born.Angle = startRotation.At(time, RandomUnit()) + at.Angle;
    if (how && how->startRotation) born.Angle = *how->startRotation + at.Angle;
    born.Tint = startColor.At(time, RandomUnit());
    born.Lifetime = startLifetime.At(time, RandomUnit());
    born.RandomValue = RandomUnit();
    born.Picture = static_cast<std::uint32_t>(RandomUnit() * static_cast<float>(sprites.size()));
    born.Age = 0;
    if (age > 0) Move(born, age, forces);
    // Also rejects a lifetime of 0, so that later steps and drawing can divide by the Lifetime of
    // a stored particle.
    if (born.Age >= born.Lifetime) continue;
    _particles.push_back(born);
    if (look == ParticleLook::WithTrail) _trails.resize(_particles.size());
  }
}

}  // namespace Engine
