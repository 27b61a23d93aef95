/*
 * Squashes a lock, tilts its top part and swaps both halves for particles, or shakes the lock
 * while it stays shut. OnCreated records the container's parent and pose, which the other methods
 * return to, so it has to run before them. ChangeParentTransform can lift the container elsewhere
 * for the opening, and it goes home once the particles are over or on a reset.
 */
#include "store/season_pass/UnlockImageAnimator.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tweens.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(UnlockImageAnimator);

void UnlockImageAnimator::OnCreated() {
  const Engine::RectTransform& container = containerRectTransform->GetRect();
  _parent = containerRectTransform->Parent();
  _anchoredPosition = container.AnchoredPosition();
  _scale = container.LocalScale();
  _rotation = container.LocalRotation();
}

// Leaves the position alone, since the punch and the shake touch only scale and rotation. A reset
// sets the position itself.
void UnlockImageAnimator::RestorePose() {
  containerRectTransform->GetTransform().SetLocalScale(_scale);
  containerRectTransform->GetTransform().SetLocalRotation(_rotation);
}

void UnlockImageAnimator::ResetUnlockAnimation() {
  for (const auto& particle : unlockParticle) particle->StopAndClear();
  // Both sequences end before the pose is restored, or they would go on changing it.
  _premiumRewardsUnlockAnimSequence.Kill();
  _premiumRewardsLockedAnimSequence.Kill();
  unlockTopImage->GetObject().SetActive(true);
  unlockBotImage->GetObject().SetActive(true);
  unlockTopImage->GetTransform().SetLocalAngle(0);
  if (containerRectTransform->Parent() != _parent) containerRectTransform->SetParent(_parent.Get(), false);
  RestorePose();
  // Set after the parent, because an anchored position is relative to it.
  containerRectTransform->GetRect().SetAnchoredPosition(_anchoredPosition);
  containerRectTransform->SetActive(true);
}

void UnlockImageAnimator::ChangeParentTransform(Object& newParentTransform) {
  containerRectTransform->SetParent(&newParentTransform);
}

void UnlockImageAnimator::PlayUnlockAnimation(const Action<>& actionWhenAnimationCompleted) {
  AudioManager::Play(Game::Audio::AudioEnum::ChainRewardUnlock);
  containerRectTransform->SetActive(true);
  const auto open = [this, actionWhenAnimationCompleted] {
    for (const auto& particle : unlockParticle) particle->Play();
    unlockTopImage->GetObject().SetActive(false);
    unlockBotImage->GetObject().SetActive(false);
    constexpr float ParticleTime = 1.5f;
    // The container returns home before the callback runs, so the callback finds it under its own
    // parent.
    Engine::Tweens::Call(ParticleTime, this, [this, actionWhenAnimationCompleted] {
      containerRectTransform->SetParent(_parent.Get());
      actionWhenAnimationCompleted();
    });
  };
  // With animDuration 0.35 the two scalings take 0.175 and 0.0875 seconds, so open runs at 0.2625,
  // just as they end. The tilt has a fixed length of 0.15 and would last until 0.325, so the
  // halves vanish while it still turns.
  _premiumRewardsUnlockAnimSequence.Kill();
  _premiumRewardsUnlockAnimSequence =
      Engine::Tweens::NewSequence()
          .Append(Engine::Tweens::Scale(containerRectTransform, {1.1f, 0.5f, 1}, animDuration * 0.5f)
                      .SetEase(Engine::Ease::Linear))
          .Append(Engine::Tweens::Scale(containerRectTransform, {0.9f, 1, 1}, animDuration * 0.25f)
                      .SetEase(Engine::Ease::Linear))
          .Join(Engine::Tweens::RotateLocal(unlockTopImage->GetObject(), {0, 0, -25}, 0.15f)
                    .SetEase(Engine::Ease::OutCirc))
          .InsertCall(animDuration * 0.75f, this, open);
}

void UnlockImageAnimator::PlayLockedAnimation() {
  _premiumRewardsLockedAnimSequence.Kill();
  // A shake killed midway can leave the lock askew. Restoring the pose first keeps quick taps from
  // adding up.
  RestorePose();
  _premiumRewardsLockedAnimSequence =
      Engine::Tweens::NewSequence()
          .Append(Engine::Tweens::PunchScale(containerRectTransform, {0.1f, 0.1f, 0.1f}, animDuration, 10, 1)
                      .SetEase(Engine::Ease::Linear))
          .Join(Engine::Tweens::ShakeRotation(containerRectTransform, 20, animDuration, 10, 90, false)
                    .SetEase(Engine::Ease::Linear));
}
