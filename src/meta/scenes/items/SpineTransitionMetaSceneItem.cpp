/*
 * Replaces the old look of an item by the new one behind a moving particle effect. Play bakes the
 * old pose into an overlay, poses the skeleton in its new look below it and starts Sweep, whose
 * tween drives SetSweepProgress until OnSwept removes the overlay, restores the particle systems
 * and completes the play. A forced last frame goes straight to the new look. OnCreated must come
 * before Play, because it records the scale from which the sweeps start.
 */
#include "meta/scenes/items/SpineTransitionMetaSceneItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/utils/UIParticleExtensions.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(SpineTransitionMetaSceneItem);

namespace {

// Multiplies only the axes whose bit is set in axes. With ScaleX alone and a factor of 0.5, (2, 2,
// 2) becomes (1, 2, 2).
Vec3 ScaleAxes(Vec3 scale, Vector3ScaleType axes, float factor) {
  const auto along = [&](Vector3ScaleType axis) {
    return static_cast<int>(axes) & static_cast<int>(axis) ? factor : 1;
  };
  return {scale.x * along(Vector3ScaleType::ScaleX), scale.y * along(Vector3ScaleType::ScaleY),
          scale.z * along(Vector3ScaleType::ScaleZ)};
}

}  // namespace

// The scale of the effect is read from and written to this system alone, so the effect needs at
// least one.
Transform& SpineTransitionMetaSceneItem::FirstSystem() const {
  return transitionParticle->Systems().at(0)->GetTransform();
}

// A replay plays an item in the frame of its creation, so the scale is read here and not at its start.
void SpineTransitionMetaSceneItem::OnCreated() {
  _initialParticleScale = FirstSystem().LocalScale();
  progressParticleBoneFollower->SetOn(false);
}

void SpineTransitionMetaSceneItem::Play(const MetaSceneItemPlayParams& params) {
  _currentStepInformation = &stepInformations.at(params.stepIndex);
  // ShowNewLook leaves the graphic frozen, so one that was played before has to be released first.
  skeletonGraphic->SetFrozen(false);
  if (BeginPlay(params).forceLastFrame) {
    bakedSkeletonGraphic->Clear();
    ShowNewLook();
    return CompletePlay();
  }
  const AnimationInfo& from = _currentStepInformation->from;
  skeletonGraphic->SetData(from.skeletonDataAsset);
  // The old pose has to be captured before ShowNewLook, which puts other data on the skeleton.
  bakedSkeletonGraphic->BakeAnimation(from.animationReferenceAsset, from.animationNormalizedTime,
                                      from.useCustomSkinName ? from.skinName : "");
  // The fade of an earlier sweep may have left the overlay transparent.
  bakedSkeletonGraphic->SetAlpha(1);
  ShowNewLook();
  Sweep();
  AudioManager::Play(Game::Audio::AudioEnum::MetaAnimationSparkle);
}

void SpineTransitionMetaSceneItem::ShowNewLook() {
  const AnimationInfo& to = _currentStepInformation->to;
  skeletonGraphic->SetData(to.skeletonDataAsset);
  if (to.useCustomSkinName) skeletonGraphic->SetSkin(to.skinName);
  skeletonGraphic->Play(to.animationReferenceAsset, PlayParams().forceLoop);
  skeletonGraphic->Advance(to.animationNormalizedTime);  // in seconds here
  skeletonGraphic->SetFrozen(true);
}

void SpineTransitionMetaSceneItem::Sweep() {
  const SpineTransitionMetaSceneItemStepInformation& step = *_currentStepInformation;
  const float speed = PlayParams().playSpeedMultiplier;
  std::vector<float> simulationSpeeds;
  for (Engine::ParticleSystem* system : transitionParticle->Systems()) {
    // The speeds are kept so that OnSwept can put them back. At a multiplier of 2 a system with
    // speed 1.5 runs at 3 during the sweep; without the restore, the next sweep would start from
    // 3.
    simulationSpeeds.push_back(system->simulationSpeed);
    system->simulationSpeed *= speed;
    system->emission.isOn = true;
  }
  // Scale and position are set while the effect is off, and leftovers are cleared once it is on,
  // so no particle of an earlier sweep shows up at the old place.
  transitionParticle->GetObject().SetActive(false);
  FirstSystem().SetLocalScale(ScaleAxes(_initialParticleScale, step.particleScaleType, step.particleScale.x));
  SetSweepProgress(0);
  transitionParticle->GetObject().SetActive(true);
  UIParticleExtensions::Clear(*transitionParticle, true);

  // Both durations come from this distance. For 600, a particleMoveSpeed of 300 and a multiplier
  // of 2, the sweep takes 600 / (300 * 2) = 1.
  const float distance = Distance(step.particleStartPos, step.particleEndPos);
  Engine::Tweens::To(
      this, [] { return 0.0f; }, &SpineTransitionMetaSceneItem::SetSweepProgress, 1,
      distance / (step.particleMoveSpeed * speed))
      .SetEase(step.fxMoveCurve)
      .OnComplete(this, [this, simulationSpeeds] { OnSwept(simulationSpeeds); });
  // The overlay fades at its own pace here, but OnSwept clears it at the end of the sweep even if
  // this fade is longer.
  if (step.hasBakeObjectDiscreteSpeed)
    Engine::Tweens::Fade(*bakedSkeletonGraphic, 0, distance / (speed * step.bakeObjectDiscreteSpeed))
        .SetEase(step.bakeObjectDiscreteCurve);
}

void SpineTransitionMetaSceneItem::SetSweepProgress(float progress) {
  const SpineTransitionMetaSceneItemStepInformation& step = *_currentStepInformation;
  // The ease curve may leave the range from 0 to 1; clamping keeps place and scale between their
  // two ends.
  const float part = Engine::Clamp01(progress);
  if (isTransitionParticleFollowingTransition) {
    const Vec2 place = step.particleStartPos + (step.particleEndPos - step.particleStartPos) * part;
    transitionParticle->GetTransform().SetPosition({place.x, place.y, 0});
  }
  // Equal values need no update, because Sweep has already set the starting scale. From 1 to 2,
  // half the way gives 1.5.
  if (step.particleScale.x != step.particleScale.y)
    FirstSystem().SetLocalScale(ScaleAxes(_initialParticleScale, step.particleScaleType,
                                          std::lerp(step.particleScale.x, step.particleScale.y, part)));
  if (!step.hasBakeObjectDiscreteSpeed) bakedSkeletonGraphic->SetAlpha(1 - progress);
}

void SpineTransitionMetaSceneItem::OnSwept(const std::vector<float>& simulationSpeeds) {
  bakedSkeletonGraphic->Clear();
  const auto& systems = transitionParticle->Systems();
  // Speeds are matched to systems by position, so the list of systems must stay the same during a
  // sweep.
  for (std::size_t i = 0; i < systems.size(); ++i) {
    systems[i]->simulationSpeed = simulationSpeeds.at(i);
    systems[i]->emission.isOn = false;
  }
  if (!PlayParams().isPlayingForReplay) PlayAllMetaSceneCompletedParticle();
  CompletePlay();
}

void SpineTransitionMetaSceneItem::PlayItemCompleteParticle(const Action<>& onComplete) {
  // A replay ends here without calling onComplete, whereas a step without a bone calls it at once.
  if (PlayParams().isPlayingForReplay) return;
  if (!_currentStepInformation || _currentStepInformation->progressParticleBone.empty()) return onComplete();
  StartProgressTrail(onComplete);
}

Vec3 SpineTransitionMetaSceneItem::ProgressTrailOrigin() {
  // Needs a current step, so Play must have run before.
  progressParticleBoneFollower->SetBone(_currentStepInformation->progressParticleBone);
  progressParticleBoneFollower->Follow();
  return progressParticleBoneFollower->GetTransform().Position() + _currentStepInformation->progressParticleBoneOffset;
}

void SpineTransitionMetaSceneItem::PlayAllMetaSceneCompletedParticle() {
  const auto* step = _currentStepInformation;
  if (IsEnabled() && step && step->completedParticle)
    step->completedParticle->PlayOn(*skeletonGraphic, step->completedParticleMeshShapeType);
}
