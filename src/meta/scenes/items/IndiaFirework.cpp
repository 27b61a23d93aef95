/*
 * Launches fireworks from a reusable pool, either singly at random angles, also in a loop, or as
 * one fan-shaped burst. A firework runs from Fire through a moving trail to Explode and Finish,
 * whose OnPlayComplete callback returns it to the controller's queue. The controller keeps waiting
 * fireworks in _indiaFireworksQueue and flying ones in _playingIndiaFireworks; StopAll puts all of
 * them back. The scene item starts a burst and completes its step when the burst reports its end.
 */
#include "meta/scenes/items/IndiaFirework.h"

#include <numbers>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(IndiaFirework);
ENGINE_COMPONENT(IndiaFireworkController);
ENGINE_COMPONENT(IndiaFireworkMetaSceneItem);

namespace {

constexpr float FireworkLaunchSpread = 75, SecondsBetweenFanLaunches = 0.5f;

Engine::ParticleSystem& FirstSystemOf(const Engine::ParticleGraphic& graphic) { return *graphic.Systems().at(0); }

float RandomWithin(Vec2 range) { return Engine::VisualRandom().Range(range.x, range.y); }

}  // namespace

void IndiaFirework::Fire(Vec3 target) {
  _isActive = true;
  _fireworkColorIndex = Engine::VisualRandom().Range(0, static_cast<int>(fireworkColors.size()));
  fireworkTrail->GetObject().SetActive(true);
  Engine::ParticleSystem& trail = FirstSystemOf(*fireworkTrail);
  trail.emission.isOn = true;
  trail.colorOverLifetime = fireworkColors.at(_fireworkColorIndex).trailGradient;
  fireworkTrail->Play();
  _trailTween = Engine::Tweens::MoveLocal(fireworkTrail->GetObject(), target, RandomWithin(trailMoveDurationRange))
                    .OnComplete(this, &IndiaFirework::Explode);
}

void IndiaFirework::Explode() {
  _explosionTween.Kill();
  const FireworkColors& colors = fireworkColors.at(_fireworkColorIndex);
  FirstSystemOf(*fireworkExplosion).colorOverLifetime = colors.explosionGradient;
  FirstSystemOf(*fireworkGlow).colorOverLifetime = colors.explosionGlowGradient;
  for (const auto& effect : {fireworkExplosion, fireworkGlow}) {
    // Must precede ResetTrail, which moves the trail back to the launch line.
    effect->GetTransform().SetLocalPosition(fireworkTrail->GetTransform().LocalPosition());
    effect->Play();
  }
  ResetTrail();
  // A lifetime of 3 seconds at simulation speed 1.5 is over after 2 seconds.
  const float duration = fireworkExplosion->LongestLifetime() / FirstSystemOf(*fireworkExplosion).simulationSpeed;
  _explosionTween = Engine::Tweens::Call(duration, this, &IndiaFirework::Finish).SetUnscaled();
}

void IndiaFirework::ResetTrail() {
  fireworkTrail->Clear();
  FirstSystemOf(*fireworkTrail).emission.isOn = false;
  fireworkTrail->GetObject().SetActive(false);
  // Chooses the start of the next flight: up to 75 units left or right of the center, at height 0.
  fireworkTrail->GetTransform().SetLocalPosition({RandomWithin({-FireworkLaunchSpread, FireworkLaunchSpread}), 0, 0});
  _trailTween.Kill();
}

void IndiaFirework::Finish() {
  _isActive = false;
  // The listeners are removed before they are called, so the firework can be launched again from
  // within a callback without losing the new listener.
  std::exchange(OnPlayComplete, {}).Raise(*this);
}

void IndiaFirework::Stop(bool disableCallback) {
  // Must come before Finish, which would otherwise report to the listeners.
  if (disableCallback) OnPlayComplete.Clear();
  ResetTrail();
  fireworkExplosion->StopAndClear();
  fireworkGlow->StopAndClear();
  _explosionTween.Kill();
  Finish();
}

bool IndiaFireworkController::LaunchNext(float angleInDegrees, void (IndiaFireworkController::*onFinished)()) {
  if (_indiaFireworksQueue.empty()) return false;
  const Ref<IndiaFirework> firework = _indiaFireworksQueue.front();
  _indiaFireworksQueue.pop_front();
  firework->GetObject().SetActive(true);
  _playingIndiaFireworks.push_back(firework);
  firework->OnPlayComplete.Add(this, [this, onFinished](IndiaFirework& finished) {
    finished.GetObject().SetActive(false);
    std::erase(_playingIndiaFireworks, &finished);
    // Queued again before onFinished runs, so that whatever it starts can already use this
    // firework.
    _indiaFireworksQueue.push_back(finished);
    (this->*onFinished)();
  });
  // Polar to local coordinates, with 90 degrees straight up: a distance of 400 then gives (0, 400,
  // 0).
  const float angle = angleInDegrees * std::numbers::pi_v<float> / 180, distance = RandomWithin(fireworkHeightRange);
  firework->Fire({distance * std::cos(angle), distance * std::sin(angle), 0});
  return true;
}

void IndiaFireworkController::Fire() {
  if (!LaunchNext(RandomWithin(angleRangeInDegrees), &IndiaFireworkController::OnRandomFireworkFinished))
    OnRandomComplete.Raise();
}

void IndiaFireworkController::FireBurst() {
  StopAll();
  for (const Ref<IndiaFirework>& firework : indiaFireworks) firework->GetObject().SetActive(false);
  if (indiaFireworks.empty()) return OnBurstFireworkFinished();
  StartRoutine(BurstRoutine());
}

Engine::Task<> IndiaFireworkController::BurstRoutine() {
  const int count = static_cast<int>(indiaFireworks.size());
  // The fan runs from the upper to the lower angle, both included: 4 fireworks between 60 and 120
  // degrees start at 120, 100, 80 and 60. A single one starts at the upper angle, and max prevents
  // a division by zero.
  const float step = (angleRangeInDegrees.y - angleRangeInDegrees.x) / std::max(count - 1, 1);
  for (int i = 0; i < count; ++i)
    if (LaunchNext(angleRangeInDegrees.y - i * step, &IndiaFireworkController::OnBurstFireworkFinished))
      co_await Engine::Seconds(SecondsBetweenFanLaunches);
}

void IndiaFireworkController::OnBurstFireworkFinished() {
  if (_playingIndiaFireworks.empty()) std::exchange(OnBurstComplete, {}).Raise();
}

void IndiaFireworkController::FireLoop(float initialDelay, float loopDelay) {
  StopRoutines();
  _loop = LoopTimes{initialDelay, loopDelay};
  // On a disabled controller only the times are stored, and OnEnabled starts the loop from them.
  if (IsEnabled()) StartRoutine(LoopRoutine(*_loop));
}

Engine::Task<> IndiaFireworkController::LoopRoutine(LoopTimes times) {
  co_await Engine::Seconds(times.InitialDelay);
  while (true) {
    Fire();
    co_await Engine::Seconds(times.LoopDelay);
  }
}

void IndiaFireworkController::StopAll() {
  StopRoutines();
  _loop.reset();
  // Stopped without callbacks, so that clearing up does not report a finished burst.
  for (const Ref<IndiaFirework>& firework : std::exchange(_playingIndiaFireworks, {})) firework->Stop(true);
  _indiaFireworksQueue.assign(indiaFireworks.begin(), indiaFireworks.end());
}

// The home page is hidden during every level, which ends all routines.
void IndiaFireworkController::OnEnabled() {
  if (_loop) FireLoop(_loop->InitialDelay, _loop->LoopDelay);
}

void IndiaFireworkController::OnDisabled() {
  // Goes through the full list, because each Stop calls back and removes the firework from
  // _playingIndiaFireworks. The callbacks also let an interrupted burst report its end.
  for (const Ref<IndiaFirework>& firework : indiaFireworks)
    if (firework && firework->IsActive()) firework->Stop(false);
  StopRoutines();
}

void IndiaFireworkMetaSceneItem::Play(const MetaSceneItemPlayParams& params) {
  if (BeginPlay(params).forceLastFrame) return OnBurstComplete();
  // Subscribed before FireBurst, which raises the event at once when there are no fireworks.
  indiaFireworkController->OnBurstComplete.Add(this, &IndiaFireworkMetaSceneItem::OnBurstComplete);
  indiaFireworkController->FireBurst();
}

void IndiaFireworkMetaSceneItem::OnBurstComplete() {
  PlayIdle();
  CompletePlay();
}

void IndiaFireworkMetaSceneItem::PlayItemCompleteParticle(const Action<>& onComplete) {
  if (!PlayParams().isPlayingForReplay) StartProgressTrail(onComplete);
}

Vec3 IndiaFireworkMetaSceneItem::ProgressTrailOrigin() { return progressParticlePoint->GetTransform().Position(); }
