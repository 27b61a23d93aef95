#include "engine/particles/ParticleSystem.h"

#include "engine/data/RegisterComponent.h"
#include "engine/frame/Time.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/particles/Particles.h"
#include "engine/particles/RandomUnit.h"

namespace Engine {

ENGINE_COMPONENT(ParticleSystem);

namespace {
constexpr float Hair = 1e-4f;  // what sums of frame times may lack
// Another number from 0 to 1 for the same particle.
float Other(float luck, float salt) { return luck * salt - std::floor(luck * salt); }
}  // namespace

struct ParticleSystem::Forces {
  float Seconds;
  Vec2 Gravity;
  bool HasVelocity, Turns, Limits;
  Vec2 Right, Up;  // of the system, for the velocity over the lifetime
  float Limit, Keeps;
};

template <class F>
void ParticleSystem::WithChildren(bool withChildren, F act) {
  if (!withChildren) return act(*this);
  for (ParticleSystem* system : GetObject().GetAllInChildren<ParticleSystem>(true)) act(*system);
}

void ParticleSystem::Play(bool withChildren) {
  WithChildren(withChildren, [](ParticleSystem& system) { system.PlayAlone(); });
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
    system._tails.clear();
  });
}
void ParticleSystem::StopAndClear(bool withChildren) {
  Stop(withChildren);
  Clear(withChildren);
}

void ParticleSystem::PlayAlone() {
  if (!IsEnabled()) return;
  const bool goesOn = _isPlaying || (_isPaused && IsAlive());
  _isPaused = false;
  if (goesOn) return;
  _isPlaying = true;
  _time = -startDelay.At(0, RandomUnit());
  _owed = _owedByWay = 0;
  _hasPlace = false;
  WakeUp();
  if (!prewarm || !looping) return;
  _time = 0;
  constexpr float Pace = 1.0f / 30;
  for (float ran = 0; ran < std::max(duration, startLifetime.High()); ran += Pace) {
    Advance(Pace);
    Run(Pace);
  }
}

void ParticleSystem::OnSwitched(bool enabled) {
  if (enabled) {
    _graphic = GetObject().GetInParents<ParticleGraphic>();
    if (playsWhenEnabled) PlayAlone();
    return;
  }
  StopAndClear(false);
  if (!_isAwake) return;
  if (Particles* home = _home.Get()) std::erase(home->_awake, this);
  FallAsleep();
}

// Only what lives is moved and drawn.
void ParticleSystem::WakeUp() {
  if (_isAwake) return;
  _isAwake = true;
  _home = Particles::Current();
  _home->_awake.push_back(this);
  if (!_graphic) Renderer::OnSwitched(true);
}

void ParticleSystem::FallAsleep() {
  _isAwake = false;
  if (!_graphic) Renderer::OnSwitched(false);
}

Particles::Particles(Loop& loop) : Service(loop) { loop.In(Phase::Followers).Add(this, &Particles::Step); }

void Particles::Step() {
  std::size_t kept = 0;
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
  Advance(seconds);
  if (_isPlaying) Run(seconds);
  return IsAlive();
}

Matrix ParticleSystem::Own() const {
  const Matrix& place = GetTransform().ToWorld();
  const ParticleGraphic* graphic = _graphic.Get();
  if (!graphic) return place;
  return {place.X * graphic->scale, place.Y * graphic->scale, place.Z * graphic->scale, place.Origin};
}

Matrix ParticleSystem::Space() const {
  switch (space) {
    case ParticleSpace::Local: return Own();
    case ParticleSpace::Custom: return customSpace ? customSpace->GetTransform().ToWorld() : Matrix();
    default: return {};
  }
}

Vec3 ParticleSystem::ToParticleSpace(Vec3 world) const {
  return space == ParticleSpace::World ? world : Space().Inverse().Point(world);
}

ParticleSystem::Birthplace ParticleSystem::MakeBirthplace() const {
  Birthplace at{{}, {1, 1}, 0};
  if (space == ParticleSpace::Local) return at;
  at.Place = space == ParticleSpace::World ? Own() : Space().Inverse() * Own();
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
  const Birthplace at = MakeBirthplace();
  const Vec2 down = space == ParticleSpace::World ? Vec2(0, -1) : Vec2(Space().Inverse().Direction({0, -1, 0}));
  forces.Gravity = Normalized(down) * (gravity * at.Scale.y);
  forces.Right = Vec2(at.Place.X) * velocityOverLifetime.multiplier.x;
  forces.Up = Vec2(at.Place.Y) * velocityOverLifetime.multiplier.y;
  forces.Limit = speedLimit.speed * at.Scale.x;
  forces.Keeps = std::pow(1 - Clamp01(speedLimit.damping), seconds * 60);
  return forces;
}

void ParticleSystem::Move(Particle& particle, float seconds, const Forces& forces) const {
  particle.Age += seconds;
  particle.Speed += forces.Gravity * seconds;
  if (forces.Limits) {
    const float speed = Length(particle.Speed), above = speed - forces.Limit;
    const float keeps = seconds == forces.Seconds ? forces.Keeps : 1 - (1 - forces.Keeps) * seconds / forces.Seconds;
    if (above > 0) particle.Speed *= (forces.Limit + above * keeps) / speed;
  }
  Vec2 speed = particle.Speed;
  const float time = particle.Age / particle.Lifetime;
  if (forces.HasVelocity)
    speed += forces.Right * velocityOverLifetime.x.At(time, particle.Luck) +
             forces.Up * velocityOverLifetime.y.At(time, Other(particle.Luck, 17));
  particle.Place += speed * seconds;
  if (forces.Turns) particle.Angle += rotationOverLifetime.At(time, Other(particle.Luck, 31)) * seconds;
}

void ParticleSystem::Advance(float seconds) {
  if (_particles.empty()) return;
  const Forces forces = MakeForces(seconds);
  const bool hasTails = !_tails.empty();
  std::size_t kept = 0;
  for (std::size_t i = 0; i < _particles.size(); ++i) {
    if (_particles[i].Age + seconds > _particles[i].Lifetime - Hair) continue;
    if (kept != i) {
      _particles[kept] = _particles[i];
      if (hasTails) _tails[kept] = _tails[i];
    }
    Move(_particles[kept], seconds, forces);
    if (hasTails) _tails[kept].Follow(_particles[kept].Place, seconds, trail.seconds);
    ++kept;
  }
  _particles.resize(kept);
  if (hasTails) _tails.resize(kept);
}

// Its own time goes on; a step may reach over several rounds.
void ParticleSystem::Run(float seconds) {
  const float length = std::max(duration, 0.01f);
  while (_isPlaying && seconds > 0) {
    const float end = _time < 0 ? 0 : length;
    const bool isReached = _time + seconds >= end - Hair;
    const float to = isReached ? end : _time + seconds;
    seconds = isReached ? std::max(0.0f, seconds - (end - _time)) : 0;
    if (_time >= 0 && emission.isOn) EmitWhile(_time, to, seconds, isReached);
    _time = to;
    if (to < length) continue;
    _isPlaying = looping;
    _time = 0;
  }
}

// What is born while the time of the system goes from one moment to the other, `left` seconds before the step ends.
void ParticleSystem::EmitWhile(float from, float to, float left, bool withEnd) {
  if (!emission.rateOverTime.IsZero()) {
    const float length = std::max(duration, 0.01f);
    _owed += emission.rateOverTime.At(from / length, RandomUnit()) * (to - from);
    const int count = std::max(0, static_cast<int>(_owed + Hair));
    _owed -= static_cast<float>(count);
    if (count > 0) {
      const float each = (to - from) / static_cast<float>(count);
      Bear(MakeBirthplace(), count, left + each * (count - 0.5f), each);
    }
  }
  for (const ParticleBurst& burst : emission.bursts)
    if (burst.time >= from && (burst.time < to || (withEnd && burst.time == to)))
      Bear(MakeBirthplace(), static_cast<int>(burst.count.At(0, RandomUnit()) + 0.5f), left + to - burst.time, 0);
  if (!emission.rateOverDistance.IsZero()) EmitAlong(left + to - from);
}

void ParticleSystem::EmitAlong(float seconds) {
  Birthplace at = MakeBirthplace();
  const Vec2 now = at.Place.Origin, way = _hasPlace ? now - _lastPlace : Vec2();
  const float before = _owedByWay;
  _owedByWay += emission.rateOverDistance.At(0, RandomUnit()) * Length(way) / at.Scale.x;
  const float grown = _owedByWay - before;
  for (int i = 1; _owedByWay >= 1 - Hair; ++i, --_owedByWay) {
    const float part = Clamp01((static_cast<float>(i) - before) / grown);
    at.Place.Origin = _lastPlace + way * part;
    Bear(at, 1, seconds * (1 - part), 0);
  }
  _lastPlace = now;
  _hasPlace = true;
}

void ParticleSystem::Emit(int count) {
  if (IsEnabled()) Bear(MakeBirthplace(), count, 0, 0);
}

void ParticleSystem::Emit(const EmitAt& how, int count) {
  if (!IsEnabled()) return;
  Birthplace at = MakeBirthplace();
  at.Place.Origin = how.position;
  Bear(at, count, 0, 0, &how);
}

// The first is the oldest by that many seconds, each further one `younger` by as much.
void ParticleSystem::Bear(const Birthplace& at, int count, float age, float younger, const EmitAt* how) {
  count = std::min(count, maxParticles - Count());
  if (count <= 0) return;
  WakeUp();
  const Forces forces = MakeForces(std::max(age, Hair));
  const float time = Clamp01(_time / std::max(duration, 0.01f));
  const ParticleGraphic* graphic = _graphic.Get();
  for (int i = 0; i < count; ++i, age -= younger) {
    ParticleShape::Start start = shape.Draw((static_cast<float>(i) + RandomUnit()) / static_cast<float>(count));
    if (shape.kind == ShapeKind::Mesh && graphic) start.Place = start.Place / graphic->scale;
    Particle born;
    born.Place = at.Place.Point(start.Place);
    born.Speed = Vec2(at.Place.Direction(start.Direction)) * startSpeed.At(time, RandomUnit());
    const float size = startSize.At(time, RandomUnit());
    born.Size = Vec2(size, startSizeY ? startSizeY->At(time, RandomUnit()) : size) * at.Scale;
    if (how && how->startSize && size != 0) born.Size *= *how->startSize / size;
    born.Angle = startRotation.At(time, RandomUnit()) + at.Angle;
    if (how && how->startRotation) born.Angle = *how->startRotation + at.Angle;
    born.Tint = startColor.At(time, RandomUnit());
    born.Lifetime = startLifetime.At(time, RandomUnit());
    born.Luck = RandomUnit();
    born.Picture = static_cast<std::uint32_t>(RandomUnit() * static_cast<float>(sprites.size()));
    born.Age = 0;
    if (age > 0) Move(born, age, forces);
    if (born.Age >= born.Lifetime) continue;
    _particles.push_back(born);
    if (look == ParticleLook::WithTrail) _tails.resize(_particles.size());
  }
}

}  // namespace Engine
