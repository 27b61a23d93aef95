/*
 * Plays either one requested clip on its own skeleton or a list of clips, one on each child
 * skeleton, and reports the end once. Play bypasses PlayAnimation of the base class: it stores the
 * callback itself and has neither a delay nor a check for a clip that already plays. The extra
 * particles start alongside, and the return to the pool resets both the children and the base
 * state.
 */
#include "board/effects/skeletons/ComboSpineController.h"

#include "board/specials/SpecialsUtils.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/delayed/DelayedCall.h"

ENGINE_COMPONENT(ComboSpineController);

namespace {
constexpr float ExtraParticleDelay = 0.05f;
}

void ComboSpineController::Init(::SpineAnimationType spineAnimationType) {
  SpineController::Init(spineAnimationType);
  // The base method returns early on later calls but this one goes on, so the filled list is what
  // prevents the children from being added twice.
  if (!_childSkeletonAnimations.empty()) return;
  for (Engine::SkeletonRenderer* skeleton : GetObject().GetAllInChildren<Engine::SkeletonRenderer>(true))
    _childSkeletonAnimations.emplace_back(skeleton);
}

void ComboSpineController::Play(::SpinePlayAnimationType spinePlayAnimationType,
                                const Action<>& animationCompleteCallBack) {
  using enum ::SpinePlayAnimationType;
  // Stored before a clip starts, because both the end of a clip and EndWithoutClip read the
  // callback from this field.
  AnimationCompletedCallBack = animationCompleteCallBack;
  const bool isPropeller = spinePlayAnimationType == PropellerCw || spinePlayAnimationType == PropellerCcw;
  if (childSkeletonAnimReferences.empty()) {
    if (spinePlayAnimationType == None) {
      Log::Error("SpinePlayAnimationType is none for ComboSpineController !");
      return;
    }
    if (isPropeller && SkeletonComponent) UpdateSkinWithSkeletonAnimForPropeller(*SkeletonComponent);
    if (HasAnimation(spinePlayAnimationType))
      PlayLatest(spinePlayAnimationType, false, 0);
    else
      EndWithoutClip(spinePlayAnimationType);
  }
  // Clips and skeletons are paired by index and the surplus of either is ignored: three clips and
  // two skeletons play the first two clips.
  for (std::size_t i = 0; i < std::min(childSkeletonAnimReferences.size(), _childSkeletonAnimations.size()); ++i) {
    Engine::SkeletonRenderer& child = *_childSkeletonAnimations[i];
    if (isPropeller) UpdateSkinWithSkeletonAnimForPropeller(child);
    const Engine::SkeletonEntry entry = child.Play(childSkeletonAnimReferences[i]);
    // Only the first child listens, so the callback runs once however many children play, and the
    // length of the first clip decides when.
    if (i == 0) entry.OnComplete(this, &ComboSpineController::OnTrackEntryOnComplete);
    child.Advance(0);
  }
  PlayExtraParticles();
}

// The particles start slightly later, when the skeleton has been positioned.
void ComboSpineController::PlayExtraParticles() {
  for (const auto& particle : extraParticleSystems) {
    particle->GetObject().SetActive(true);
    // Emission stays off during the delay, so that an activated system emits nothing at a place
    // the skeleton has not reached yet.
    particle->emission.isOn = false;
    Game::Common::Utils::DelayedCall(ExtraParticleDelay, Action<>(this, [particle] {
                                       particle->emission.isOn = true;
                                       particle->Play();
                                     }));
  }
}

void ComboSpineController::UpdateSkinWithSkeletonAnimForPropeller(Engine::Skeleton& skeleton) {
  skeleton.SetSkin(SpecialsUtils::IsTriplePlaneLevel() ? "red" : "blue");
}

void ComboSpineController::OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry) {
  // Uses the entry that was passed in, because a child's clip is not stored in LatestTrackEntry.
  entry.RemoveListeners();
  LatestTrackEntry = {};
  SetIsPlayingTakeDamageAnimation(false);
  // The callback may send this controller back to the pool, which clears the field, so a copy is
  // run.
  const Action<> callback = AnimationCompletedCallBack;
  callback();
}

void ComboSpineController::OnSentBackToPool() {
  for (const auto& particle : extraParticleSystems) {
    particle->Stop();
    particle->GetObject().SetActive(false);
  }
  for (const auto& child : _childSkeletonAnimations) {
    child->ClearTrack();
    child->SetupPose();
  }
  SpineController::OnSentBackToPool();
}
