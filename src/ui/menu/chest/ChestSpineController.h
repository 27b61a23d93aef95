#pragma once
#include <string>

#include "engine/canvas/Image.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/skeleton/BoneFollower.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "foundation/enums/RewardTypes.h"
#include "foundation/records/SerializedDictionary.h"

// A reward chest that drops in, idles and opens. Its template is "menu/Chest".
class ChestSpineController : public Component {
 public:
  using ChestRewardType = UI::Popups::Chest::Animation::ChestRewardType;

  // The skeleton, animations and particles of one kind of chest.
  struct ChestAnimationDetail {
    std::string skinName = "default";
    Ref<Engine::SkeletonGraphic> skeleton;
    std::string entranceAnimRefAsset = "Entrance", idleAnimRefAsset = "Idle", openingAnimRefAsset = "Opening";
    Ref<Engine::ParticleGraphic> particle;
    bool isMirroredOnX = false;
    float chestOpenParticleDelay = 0.9f;  // from the start of the opening
    Vec3 frontParticlesPlayPos;

    BOOST_DESCRIBE_CLASS(ChestAnimationDetail, (),
                         (skinName, skeleton, entranceAnimRefAsset, idleAnimRefAsset, openingAnimRefAsset, particle,
                          isMirroredOnX, chestOpenParticleDelay, frontParticlesPlayPos),
                         (), ())
  };

  Ref<Engine::BoneFollower> boneFollowerGraphicBehind, boneFollowerGraphicFront;
  Ref<Engine::ParticleGraphic> behindGlowParticle, frontExplosionParticle;
  Ref<Engine::Image> behindJapanese;  // the sunburst
  SerializedDictionary<ChestRewardType, ChestAnimationDetail> chestTypeAnimDetailDict;

  Event<> OnEntranceCompleted;
  Event<Vec3> OnChestOpened;  // the world position that the rewards fly out from

  Engine::SkeletonGraphic* Skeleton() const { return _currentChestAnimationDetail.skeleton.Get(); }

  void PlayChestEntranceAnimation(ChestRewardType type);  // the object must be active already
  void PlayChestIdleAnimation();
  void PlayChestOpenAnimation();
  void StopAndClearTracks();

  void OnEnabled() override;
  void OnDisabled() override { StopAndClearTracks(); }

 private:
  void SetSkeletonAndParticles(const ChestAnimationDetail& chest);
  void HideChests();
  void PlayOnce(const std::string& animation, void (ChestSpineController::*onComplete)());
  void OnEntranceFinished();
  void OnOpeningFinished();
  void BurstOpen();

  ChestAnimationDetail _currentChestAnimationDetail;
  Engine::SkeletonEntry _track;  // the entrance or opening that is listened to
  Engine::Sequence _japaneseSunSequence;
  int _burstCall = 0;

  BOOST_DESCRIBE_CLASS(ChestSpineController, (Component),
                       (boneFollowerGraphicBehind, boneFollowerGraphicFront, behindGlowParticle, frontExplosionParticle,
                        behindJapanese, chestTypeAnimDetailDict),
                       (), ())
};
