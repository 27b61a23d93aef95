/*
 * Replaces the clip handling of the base class with a cycle of two clips: a looping one that plays
 * for some seconds and a single spin that leads back to it. PlayAnimation starts the cycle, with
 * or without a pop from scale 0, and PlayLoopingIdleAnimations and PlaySpin then call each other
 * through a tween and a completion listener. Every request runs its callback before PlayAnimation
 * returns, so callers never wait for the pop or a clip.
 */
#include "board/effects/skeletons/PropellerSpineController.h"

#include "board/items/Item.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"

ENGINE_COMPONENT(PropellerSpineController);

using enum SpinePlayAnimationType;

namespace {
constexpr float PopDuration = 0.35f;
}

void PropellerSpineController::UpdateSkin(const std::string& skinName) {
  SpineController::UpdateSkin(SpecialsUtils::IsTriplePlaneLevel() ? "red" : skinName);
}

void PropellerSpineController::PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float,
                                             ::SpinePlayAnimationType, float startFrame,
                                             const Action<>& animationCompleteCallBack) {
  _currentItem = item;
  if (_spinePlayAnimationType == spinePlayAnimationType) {
    if (startFrame != 0) SetAnimationsCurrentFrame(startFrame);
  } else {
    _idleDelayTween.Kill();
    // An idle request with a start frame resumes a spin: Idle at 0.4 goes straight to the spin,
    // while Idle at 0 pops up first.
    const bool isSpinning = spinePlayAnimationType == Idle && startFrame != 0;
    if (!isSpinning && (spinePlayAnimationType == Idle || spinePlayAnimationType == InGameGeneration ||
                        spinePlayAnimationType == OnLevelStartGeneration)) {
      // The running pop has to end first, since the scale read next is taken as the full size.
      if (_propellerScaleTween) FinishScaleTween();
      _originalScale = GetTransform().LocalScale();
      GetTransform().SetLocalScale(0);
      _propellerScaleTween = Engine::Tweens::Scale(GetObject(), _originalScale, PopDuration)
                                 .SetEase(ConstantsManager::UIAnimationConstants().propellerGenerationAnimationCurve);
    } else if (!isSpinning) {
      // Other types have no clip here and complete at once.
      return animationCompleteCallBack();
    }
    // Kept in a field because PlaySpin runs later, without the arguments of the request.
    _animationStartFrame = startFrame;
    PlayLoopingIdleAnimations();
    // Ends the wait that was just set up, so that the spin does not come seconds later.
    if (isSpinning) _idleDelayTween.Complete();
  }
  animationCompleteCallBack();
}

void PropellerSpineController::PlayLoopingIdleAnimations() {
  StopIdleAndClearEventListeners();
  // Differs from Idle, so a request for Idle during the slow loop is not taken as already playing.
  _spinePlayAnimationType = IdleSelfLoopOnHp1;
  LatestTrackEntry = PlayClip(IdleSelfLoopOnHp1, true);
  Advance(_animationStartFrame);
  const auto seconds = static_cast<float>(Engine::VisualRandom().Range(5, 10));
  _idleDelayTween = Engine::Tweens::Call(seconds, this, &PropellerSpineController::PlaySpin);
}

void PropellerSpineController::PlaySpin() {
  _spinePlayAnimationType = Idle;
  // CurrentEntry prefers the latest entry, so it must be empty for the time of the spin to be
  // read.
  LatestTrackEntry = {};
  IdleLoopTrackEntry = PlayClip(Idle, false);
  IdleLoopTrackEntry.OnComplete(this, [this] { PlayLoopingIdleAnimations(); });
  Advance(_animationStartFrame);
}

// Killing the tween alone would leave the piece partly grown: stopped at scale 0.4, it would take
// 0.4 as its full size at the next pop.
void PropellerSpineController::FinishScaleTween() {
  _propellerScaleTween.Kill();
  GetTransform().SetLocalScale(_originalScale);
}

void PropellerSpineController::OnSentBackToPool() {
  _idleDelayTween.Kill();
  if (_propellerScaleTween) FinishScaleTween();
  SpineController::OnSentBackToPool();
}
