/*
 * Lets one particle system serve many independent plays, each with an id, a place and its own
 * clock. Emit starts up to three plays for an id, by time, by distance and by burst, and registers
 * the emitter with PlayingEmitters, which steps it until no play is left. Each step works out how
 * many particles are due and hands them to the system. CalculateEmitCount must have read the rates
 * and bursts before Emit is called. The plays of an id share one size override.
 */
#include "board/effects/particles/ParticleSystemEmitter.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/frame/Loop.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(ParticleSystemEmitter);

using Engine::ParticleValue;

// Steps only the emitters that are playing, so that idle ones cost nothing.
class PlayingEmitters : public Engine::Service {
 public:
  explicit PlayingEmitters(Engine::Loop& loop) : Service(loop) {
    loop.In(Engine::Phase::Routines).Add(this, &PlayingEmitters::Step);
  }
  void Add(ParticleSystemEmitter& emitter) {
    // _isAwake is true while the emitter is in the list, so a second Emit does not add it twice.
    if (!std::exchange(emitter._isAwake, true)) _emitters.emplace_back(emitter);
  }

 private:
  void Step() {
    // The result is written back to _isAwake, so an emitter dropped here can be added again by its
    // next Emit.
    std::erase_if(_emitters, [](const Ref<ParticleSystemEmitter>& emitter) {
      return !emitter || !(emitter->_isAwake = emitter->Step());
    });
  }

  std::vector<Ref<ParticleSystemEmitter>> _emitters;
};

namespace {

constexpr float Hair = 1e-4f;  // tolerance for rounding in sums of frame times

float Draw(const ParticleValue& value) {
  switch (value.GetKind()) {
    case ParticleValue::Kind::Constant: return value.Low();
    case ParticleValue::Kind::Between: return Engine::VisualRandom().Range(value.Low(), value.High());
    default: return value.Multiplier();
  }
}

// Turns a rate into the gap between two particles: 20 per second gives 0.05 seconds. A rate of
// zero or less gives 0, which Emit takes as no emission.
float Reciprocal(const ParticleValue& rate) {
  const float drawn = rate.Multiplier() > 0 ? Draw(rate) : 0;
  return drawn > 0 ? 1 / drawn : 0;
}

}  // namespace

void ParticleSystemEmitter::OnCreated() {
  _particleSystem = GetObject().Get<Engine::ParticleSystem>();
  CalculateEmitCount();
}

// Random rates and burst counts are drawn once here and then hold for later plays until the next
// call.
void ParticleSystemEmitter::CalculateEmitCount() {
  const Engine::ParticleEmission& emission = _particleSystem->emission;
  _emissionRateOverTime = Reciprocal(emission.rateOverTime);
  _emissionRateOverDistance = Reciprocal(emission.rateOverDistance);
  _bursts.clear();
  for (const Engine::ParticleBurst& burst : emission.bursts) {
    const bool isCurved = burst.count.GetKind() == ParticleValue::Kind::Curved;
    _bursts.push_back({burst.time, isCurved ? 1 : static_cast<int>(Draw(burst.count))});
  }
}

void ParticleSystemEmitter::Emit(const Transform* targetTransform, Vec3 offset, int id,
                                 const ChangeableVariables* changeableVariables, bool isReadOnceVariables) {
  if (!IsEnabled() || !_particleSystem->emission.isOn) return;
  // HasTarget is kept beside Target so that a target destroyed later can be told from a play that
  // never had one. Without a target the offset is a world position.
  const Place place{id, targetTransform != nullptr, targetTransform ? &targetTransform->GetObject() : nullptr,
                    offset + GetTransform().LocalPosition(), Time::Frame()};
  // Stored before the first steps below, because EmitAt looks the size up by id.
  if (changeableVariables && !isReadOnceVariables) _changeableVariables[id] = {changeableVariables->StartSize, {}};

  // The delay is a clock that starts below zero: a delay of 0.5 starts it at -0.5.
  const float begin = -Draw(_particleSystem->startDelay);
  const auto start = [](auto& plays, auto play, auto goesOn) {
    // The first step runs at once, and a play that ends in it is never stored.
    if (goesOn(play)) plays.push_back(play);
  };
  if (_emissionRateOverTime > 0) {
    // A prewarmed play owes one full gap from the start, so it emits at once and skips the delay.
    const float owed = _particleSystem->prewarm ? _emissionRateOverTime : begin;
    start(_overTime, OverTime{place, owed, owed}, [this](OverTime& play) { return StepOverTime(play); });
  }
  if (_particleSystem->looping && _emissionRateOverDistance > 0 && place.HasTarget)
    _overDistance.push_back({place, WorldPosition(place), 0});
  if (!_bursts.empty()) start(_bursting, Bursting{place, begin, 0}, [this](Bursting& play) { return StepBurst(play); });
  // A single burst at time zero can end within this call. If nothing is left to step, its
  // variables are removed here instead of in StepAll.
  if (IsPlaying())
    Engine::Loop::Of<PlayingEmitters>().Add(*this);
  else
    CheckAndClearChangeableVariables(id);
}

bool ParticleSystemEmitter::Step() {
  StepAll(_overTime, [this](OverTime& play) { return StepOverTime(play); });
  StepAll(_overDistance, [this](OverDistance& play) { return StepOverDistance(play); });
  StepAll(_bursting, [this](Bursting& play) { return StepBurst(play); });
  return IsPlaying();
}

// An emission that started in this frame has already been stepped. An emission ends with its target.
template <class Plays, class F>
void ParticleSystemEmitter::StepAll(Plays& plays, F step) {
  // Ids are handled after the erase, because the check searches these same lists, whose elements
  // are still being moved while erase_if runs.
  std::vector<int> ended;
  std::erase_if(plays, [&](auto& play) {
    if (std::exchange(play.Frame, Time::Frame()) == Time::Frame()) return false;
    // The target is tested first because the steps read its transform.
    const bool goesOn = (!play.HasTarget || play.Target) && step(play);
    if (!goesOn) ended.push_back(play.Id);
    return !goesOn;
  });
  for (const int id : ended) CheckAndClearChangeableVariables(id);
}

bool ParticleSystemEmitter::StepOverTime(OverTime& play) {
  if (!_particleSystem->looping && play.Elapsed >= Length()) return false;
  // With a gap of 0.1 and 0.25 owed, two particles are emitted and 0.05 stays owed. During the
  // delay the result is zero or negative, so nothing is emitted.
  if (const int count = static_cast<int>(play.Owed / _emissionRateOverTime + Hair); count > 0) {
    EmitAt(play, CalculatePosition(play), count);
    play.Owed -= static_cast<float>(count) * _emissionRateOverTime;
  }
  play.Elapsed += Time::Delta();
  play.Owed += Time::Delta();
  return true;
}

bool ParticleSystemEmitter::StepOverDistance(OverDistance& play) {
  if (!_particleSystem->looping) return false;
  const Vec3 now = WorldPosition(play), way = now - play.Last;
  const float distance = play.Rest + Engine::Length(way);
  const int count = static_cast<int>(distance / _emissionRateOverDistance);
  // Last and Rest stay unchanged, so short moves add up: with a gap of 0.5 and straight moves of
  // 0.2, the third frame reaches 0.6, emits one particle and leaves a Rest of 0.1.
  if (count == 0) return true;
  // A sprite without a start rotation of its own takes the rotation of its target.
  std::optional<float> rotation;
  if (_particleSystem->startRotation.GetKind() == ParticleValue::Kind::Constant)
    rotation = _particleSystem->startRotation.Low() + play.Target->GetTransform().LocalEuler().z;
  const Vec3 step = Engine::Normalized(way) * _emissionRateOverDistance;
  for (int i = 0; i < count; ++i) {
    play.Last += step;
    EmitAt(play, _particleSystem->ToParticleSpace(play.Last), 1, rotation);
  }
  play.Rest = distance - static_cast<float>(count) * _emissionRateOverDistance;
  play.Last = now;
  return true;
}

// At most one burst per frame.
bool ParticleSystemEmitter::StepBurst(Bursting& play) {
  if (play.Time >= Length()) {
    if (!_particleSystem->looping) return false;
    // The overshoot is kept: 2.03 with a length of 2 goes on at 0.03, so loops do not drift.
    play.Time -= Length();
    play.Next = 0;
  }
  // Bursts fire in list order, each waiting for the one before. Subtracting the frame time fires a
  // burst that would fall due before the next step: a delay of 0.1 at speed 2 is due at 0.05, and
  // with frames of 0.02 it fires from 0.03.
  if (play.Next < _bursts.size() &&
      play.Time >= _bursts[play.Next].Delay / _particleSystem->simulationSpeed - Time::Delta()) {
    EmitAt(play, CalculatePosition(play), _bursts[play.Next++].BurstCount);
    if (play.Next == _bursts.size() && !_particleSystem->looping) return false;
  }
  play.Time += Time::Delta();
  return true;
}

void ParticleSystemEmitter::EmitAt(const Place& place, Vec3 position, int count, std::optional<float> rotation) const {
  const auto variables = _changeableVariables.find(place.Id);
  const std::optional<float> size =
      variables == _changeableVariables.end() ? std::nullopt : variables->second.StartSize;
  _particleSystem->Emit({position, size, rotation}, count);
}

Vec3 ParticleSystemEmitter::WorldPosition(const Place& place) const {
  return place.HasTarget ? place.Target->GetTransform().PointToWorld(place.Offset) : place.Offset;
}

Vec3 ParticleSystemEmitter::CalculatePosition(const Place& place) const {
  return _particleSystem->ToParticleSpace(WorldPosition(place));
}

void ParticleSystemEmitter::Stop(int emitterId, bool clearParticles) {
  const auto isMeant = [emitterId](const Place& place) { return place.Id == emitterId; };
  // The erase comes first in the condition, so it happens whatever clearParticles is. Clearing
  // needs a removed play over time.
  if (std::erase_if(_overTime, isMeant) > 0 && clearParticles) {
    _particleSystem->Clear(false);
    RestartRateOverTimeEmitting();  // clearing also removed the particles of the other emissions
  }
  std::erase_if(_overDistance, isMeant);
  std::erase_if(_bursting, isMeant);
  CheckAndClearChangeableVariables(emitterId);
}

void ParticleSystemEmitter::StopAll(bool clearParticles) {
  _overTime.clear();
  _overDistance.clear();
  _bursting.clear();
  if (clearParticles && _particleSystem) _particleSystem->Clear(false);
}

// The size is passed only at emission, so a new size is shown by replacing the particles. Each
// play over time, whatever its id, gets one particle now and then waits a full gap.
void ParticleSystemEmitter::RestartRateOverTimeEmitting() {
  if (_overTime.empty()) return;
  _particleSystem->Clear(false);
  // Emits now: the next step may come after this frame is drawn, which would make glows flicker.
  for (OverTime& play : _overTime) {
    if (play.HasTarget && !play.Target) continue;
    EmitAt(play, CalculatePosition(play), 1);
    play.Owed = 0;
  }
}

void ParticleSystemEmitter::CheckAndClearChangeableVariables(int emitterId) {
  const auto isMeant = [emitterId](const Place& place) { return place.Id == emitterId; };
  if (std::none_of(_overTime.begin(), _overTime.end(), isMeant) &&
      std::none_of(_overDistance.begin(), _overDistance.end(), isMeant) &&
      std::none_of(_bursting.begin(), _bursting.end(), isMeant))
    _changeableVariables.erase(emitterId);
}

void ParticleSystemEmitter::ChangeSize(int emitterId, float size, bool isRelative, float tweenDuration,
                                       const Engine::Ease& tweenEase) {
  const auto found = _changeableVariables.find(emitterId);
  if (found == _changeableVariables.end()) return;
  const float usual = _particleSystem->startSize.Multiplier();
  // A relative size scales the usual size, not the current one: 1.5 with a usual 0.8 gives 1.2,
  // even when repeated.
  const float target = isRelative ? size * usual : size;
  found->second.Resizing.Kill();
  // Here and in get, the entry is looked up on each call, since it may be erased while the tween
  // runs.
  const auto set = [this, emitterId](float now) {
    const auto variables = _changeableVariables.find(emitterId);
    if (variables == _changeableVariables.end()) return;
    variables->second.StartSize = now;
    RestartRateOverTimeEmitting();
  };
  if (tweenDuration <= 0) return set(target);
  const auto get = [this, emitterId, usual] {
    const auto variables = _changeableVariables.find(emitterId);
    return variables == _changeableVariables.end() ? usual : variables->second.StartSize.value_or(usual);
  };
  found->second.Resizing = Engine::Tweens::To(this, get, set, target, tweenDuration)
                               .SetEase(tweenEase)
                               .SetId(Format("particle_{}", emitterId));
}
