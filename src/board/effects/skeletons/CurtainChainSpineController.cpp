/*
 * Picks clips and a bone by the height of the curtain and plays them with the matching particles.
 * DetermineSpinePlayAnimationTypes stores the damage and destroy types that the later calls use,
 * so it has to run before them, usually through PrepareForStart. Hits use BasicPlayAnimation and
 * have no callback, while the destruction goes through PlayAnimation, whose completion releases
 * the particles.
 */
#include "board/effects/skeletons/CurtainChainSpineController.h"

#include "board/effects/particles/ParticleManager.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(CurtainChainSpineController);

using enum SpinePlayAnimationType;

namespace {

struct Length {
  int HighestCurtain;
  SpinePlayAnimationType TakeDamage, Destroy;
  const char* Bone;
};
// Must stay sorted by height, because the search takes the first entry that is high enough. Height
// 3 skips 1 and 2 and gets the entry for 4, with TakeDamage3, Destroy3 and "count5".
constexpr Length Lengths[] = {{1, TakeDamage, Destroy, "count0"},   {2, TakeDamage2, Destroy2, "count6"},
                              {4, TakeDamage3, Destroy3, "count5"}, {6, TakeDamage4, Destroy4, "count4"},
                              {7, TakeDamage5, Destroy5, "count3"}, {9, TakeDamage6, Destroy6, "count2"},
                              {11, TakeDamage7, Destroy7, "count"}};

}  // namespace

void CurtainChainSpineController::DetermineSpinePlayAnimationTypes(int height) {
  if (height < 1) return;
  const auto length = std::find_if(std::begin(Lengths), std::end(Lengths),
                                   [height](const Length& length) { return height <= length.HighestCurtain; });
  // Heights below 1 or above 11 keep the types and the bone chosen before.
  if (length == std::end(Lengths)) return;
  _takeDamageType = length->TakeDamage;
  _destroyType = length->Destroy;
  if (boneFollower) boneFollower->SetBone(length->Bone);
}

void CurtainChainSpineController::PrepareForStart(int height) {
  DetermineSpinePlayAnimationTypes(height);
  BasicPlayAnimation(_takeDamageType, false);
  // The chain starts in the pose in which a hit leaves it, without showing the hit itself.
  ForceAnimationToLastFrame();
}

void CurtainChainSpineController::SetText(std::string text) {
  if (countText) countText->text = std::move(text);
}

void CurtainChainSpineController::PlayHitAnimation(bool shouldFireParticle) {
  BasicPlayAnimation(_takeDamageType, false);
  if (!shouldFireParticle || !boneFollower) return;
  if (const ParticleManager::Group hit = ParticleManager::GetCurtainPendantHitParticle())
    hit->Play(&boneFollower->GetTransform(), {});
}

void CurtainChainSpineController::PlayDestroyAnimation(PieceType missionPieceType) {
  SetText("");
  const auto burst = [this, missionPieceType] { PlayDestroyParticles(missionPieceType); };
  // Without an item, ArrangeFor leaves the sorting alone. If the destroy clip is missing, the
  // burst still comes, through EndWithoutClip.
  PlayAnimation(nullptr, _destroyType, 0, None, 0, Action<>(this, burst));
}

void CurtainChainSpineController::PlayDestroyParticles(PieceType missionPieceType) {
  const auto links = curtainDestroyTypeToChainCountDict.find(_destroyType);
  // A destroy type without an entry bursts no links, but the pendant still bursts.
  const int count = links == curtainDestroyTypeToChainCountDict.end() ? 0 : links->second;
  const ParticleManager::Group chain = ParticleManager::GetCurtainChainParticle();
  // The smaller number wins: with a count of 5 and 3 child positions, the first 3 positions burst.
  for (int i = 0; chain && chainPositionsParentT && i < std::min(count, chainPositionsParentT->ChildCount()); ++i)
    chain->Play(&chainPositionsParentT->Child(i).GetTransform(), {});
  const ParticleManager::Group pendant = ParticleManager::GetCurtainPendantParticle(missionPieceType);
  if (pendant && boneFollower) pendant->Play(nullptr, boneFollower->GetTransform().Position());
}

void CurtainChainSpineController::ChangeBoneFollowerState(bool isEnabled) {
  if (boneFollower) boneFollower->SetOn(isEnabled);
}
