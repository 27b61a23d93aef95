/*
 * Runs a skeleton through idle and break animations, with one state that says which of them is
 * playing, if any. A routine starts an idle animation at intervals; a break request starts at once
 * or is queued until the running idle animation completes. OnCreated has to run before Set, which
 * restores the colour and the coin parent recorded there.
 */
#include "meta/rewards/popup/PiggyBreakAnimationPlayer.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/utils/Looks.h"

ENGINE_COMPONENT(PiggyBreakAnimationPlayer);

void PiggyBreakAnimationPlayer::OnCreated() {
  _skeletonColor = skeletonGraphic->color;
  _coinParticleParent = openPiggyCoinParticle->GetObject().Parent();
  skeletonGraphic->Completed.Add(this, &PiggyBreakAnimationPlayer::OnAnimationCompleted);
  skeletonGraphic->Happened.Add(this, [this](const Engine::SkeletonEntry&, const Engine::AnimationEvent& event) {
    if (event.Name == breakStartEvent) OnBreakStarted();
  });
}

void PiggyBreakAnimationPlayer::Set() {
  skeletonGraphic->ClearTrack();
  skeletonGraphic->SetupPose();
  // OnBreakStarted turns the skeleton fully transparent, so a replayed piggy bank would stay
  // invisible without this.
  skeletonGraphic->color = _skeletonColor;
  _state = AnimationState::None;
  _isBreakQueued = false;
  _completion.Kill();
  openPiggyCoinParticle->GetObject().SetParent(_coinParticleParent.Get());
  openPiggyCoinParticle->GetObject().SetActive(false);
  openPiggyBreakParticle->GetObject().SetActive(false);
  piggyIdleBackParticle->Play();
  StopIdleRoutine();
  // The routine waits first, so with the default interval its first idle animation comes after 2
  // seconds. The other branch plays one immediately and does not repeat it.
  if (GetObject().IsActive())
    _idleRoutine = StartRoutine(IdleRoutine());
  else
    Play(AnimationState::Idle);
}

Engine::Task<> PiggyBreakAnimationPlayer::IdleRoutine() {
  while (true) {
    co_await Engine::Seconds(interval);
    Play(AnimationState::Idle);
  }
}

void PiggyBreakAnimationPlayer::Play(AnimationState state) {
  _state = state;
  skeletonGraphic->Play(state == AnimationState::Break ? breakAnimation : idleAnimation);
}

void PiggyBreakAnimationPlayer::PlayBreakAnimation() {
  StopIdleRoutine();
  // A queued break is started by OnAnimationCompleted. In the Break state neither line applies, so
  // a second call does not restart the animation.
  if (_state == AnimationState::Idle) _isBreakQueued = true;
  if (_state == AnimationState::None) Play(AnimationState::Break);
}

void PiggyBreakAnimationPlayer::OnAnimationCompleted() {
  // The state stays Break from here until Set is called.
  if (_state == AnimationState::Break)
    _completion = Engine::Tweens::Call(partcleDelay, this, [this] {
      openPiggyCoinParticle->GetObject().SetParent(_coinParticleParent.Get());
      OnBreakAnimationComplete.Raise();
    });
  else if (std::exchange(_isBreakQueued, false))
    Play(AnimationState::Break);
  else
    _state = AnimationState::None;
}

void PiggyBreakAnimationPlayer::OnBreakStarted() {
  const Vec3 middle = piggyMiddleObject->GetTransform().Position();
  piggyIdleBackParticle->StopAndClear();
  // The coins change parent first, so that they are then positioned under the new one.
  openPiggyCoinParticle->GetObject().SetParent(backgroundTransform.Get());
  Game::Common::PlayAtPosition(*openPiggyCoinParticle, middle);
  Game::Common::PlayAtPosition(*openPiggyBreakParticle, middle);
  skeletonGraphic->color = Color::Clear;
}
