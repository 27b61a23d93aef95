/*
 * Takes one chest at a time through entrance, idle and opening, with particles, haptics and a
 * sunburst. PlayChestEntranceAnimation copies the details of the chosen type into
 * `_currentChestAnimationDetail`, which the later steps read, so it has to come first. The end of
 * the entrance raises OnEntranceCompleted and leads to the idle animation; the opening schedules
 * BurstOpen, which raises OnChestOpened. `_track` and `_burstCall` hold what is still pending and
 * are cleared before another chest or opening takes over.
 */
#include "ui/menu/chest/ChestSpineController.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/data/EnumWords.h"
#include "foundation/delayed/DelayedCall.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(ChestSpineController);

namespace {

constexpr float SunburstSeconds = 0.5f;

// The number in the animation event picks one of two haptics; other values play none.
void PlayChestHaptic(const Engine::SkeletonEntry&, const Engine::AnimationEvent& event) {
  if (event.Value == 0) HapticManager::PlayEmphasisHaptic(0.16f, 0.85f);
  if (event.Value == 1) HapticManager::PlayEmphasisHaptic(0.1936f, 0.5f);
}

}  // namespace

void ChestSpineController::OnEnabled() {
  HideChests();
  // HideChests leaves the sunburst alone, so it is hidden separately until an entrance shows it.
  behindJapanese->GetObject().SetActive(false);
}

void ChestSpineController::HideChests() {
  for (const auto& [type, chest] : chestTypeAnimDetailDict) {
    chest.skeleton->GetObject().SetActive(false);
    chest.particle->GetObject().SetActive(false);
  }
  behindGlowParticle->GetObject().SetActive(false);
  frontExplosionParticle->GetObject().SetActive(false);
}

void ChestSpineController::PlayChestEntranceAnimation(ChestRewardType type) {
  if (type == ChestRewardType::none) return;
  SetSkeletonAndParticles(chestTypeAnimDetailDict.at(type));
  PlayOnce(_currentChestAnimationDetail.entranceAnimRefAsset, &ChestSpineController::OnEntranceFinished);
}

void ChestSpineController::SetSkeletonAndParticles(const ChestAnimationDetail& chest) {
  StopAndClearTracks();
  MicroDelayedCall::Kill(_burstCall);  // the previous chest must not open this one
  HideChests();
  // Replaced only after the old listeners and the old burst are gone, since BurstOpen would
  // otherwise use the new chest's particle.
  _currentChestAnimationDetail = chest;

  Engine::SkeletonGraphic& skeleton = *chest.skeleton;
  skeleton.GetObject().SetActive(true);
  // The skeleton may still be frozen in the last pose of an earlier opening, so its track, pose
  // and frozen state are all reset.
  skeleton.ClearTrack();
  skeleton.SetupPose();
  skeleton.SetFrozen(false);
  skeleton.scale.x = chest.isMirroredOnX ? -1 : 1;
  if (skeleton.HasSkin(chest.skinName))
    skeleton.SetSkin(chest.skinName);
  else
    Log::Error("Skin name not found");
  for (const Ref<Engine::BoneFollower>& follower : {boneFollowerGraphicBehind, boneFollowerGraphicFront}) {
    follower->skeleton = chest.skeleton;
    // Skeletons without a "Particle" bone carry the effects on "Root".
    follower->SetBone(skeleton.FindBone("Particle") >= 0 ? "Particle" : "Root");
  }
  frontExplosionParticle->GetTransform().SetLocalPosition(chest.frontParticlesPlayPos);

  Object& sunburst = behindJapanese->GetObject();
  // A sequence that still runs would write over the start values set below.
  _japaneseSunSequence.Kill();
  sunburst.SetActive(true);
  sunburst.GetTransform().SetLocalScale(0);
  behindJapanese->SetAlpha(0);
  _japaneseSunSequence =
      Engine::Tweens::NewSequence()
          .Append(Engine::Tweens::Fade(*behindJapanese, 1, SunburstSeconds).SetEase(Engine::Ease::OutSine))
          .Join(Engine::Tweens::Scale(sunburst, 1, SunburstSeconds).SetEase(Engine::Ease::InOutSine));
}

void ChestSpineController::PlayOnce(const std::string& animation, void (ChestSpineController::*onComplete)()) {
  _track = Skeleton()->Play(animation);
  _track.OnComplete(this, onComplete);
  // Both listeners are attached before Advance(0), so that they hear whatever it raises.
  _track.OnEvent(this, &PlayChestHaptic);
  Skeleton()->Advance(0);
}

void ChestSpineController::OnEntranceFinished() {
  // Empties `_track` before the event, so a track found afterwards can only come from a listener.
  StopAndClearTracks();
  OnEntranceCompleted.Raise();
  if (!_track) PlayChestIdleAnimation();  // unless a listener has opened the chest already
}

void ChestSpineController::PlayChestIdleAnimation() {
  if (!Skeleton()) return;
  Skeleton()->Play(_currentChestAnimationDetail.idleAnimRefAsset, true);
  Skeleton()->Advance(0);
}

void ChestSpineController::PlayChestOpenAnimation() {
  if (!Skeleton()) return;
  StopAndClearTracks();
  Skeleton()->SetFrozen(false);
  PlayOnce(_currentChestAnimationDetail.openingAnimRefAsset, &ChestSpineController::OnOpeningFinished);
  // A second call restarts the opening, and its burst replaces the one that was scheduled.
  MicroDelayedCall::Kill(_burstCall);
  _burstCall = Game::Common::Utils::DelayedCall(_currentChestAnimationDetail.chestOpenParticleDelay,
                                                {this, &ChestSpineController::BurstOpen});
}

void ChestSpineController::BurstOpen() {
  const Ref<Engine::ParticleGraphic>& particle = _currentChestAnimationDetail.particle;
  for (const Ref<Engine::ParticleGraphic>& effect : {particle, frontExplosionParticle}) {
    effect->GetObject().SetActive(true);
    effect->Play();
  }
  OnChestOpened.Raise(particle->GetTransform().Position());
}

void ChestSpineController::OnOpeningFinished() {
  // Holds the end of the opening until an entrance or another opening unfreezes the skeleton.
  Skeleton()->SetFrozen(true);
  StopAndClearTracks();
}

// Detaches the listeners and forgets the entry, and does nothing to the idle animation, which is
// never kept in `_track`.
void ChestSpineController::StopAndClearTracks() { std::exchange(_track, {}).RemoveListeners(); }
