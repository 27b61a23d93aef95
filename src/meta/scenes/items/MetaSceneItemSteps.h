#pragma once
#include <memory>
#include <string>

#include "engine/base/Curve.h"
#include "engine/particles/ParticleShape.h"
#include "engine/skeleton/SkeletonData.h"
#include "foundation/enums/AudioEnum.h"
#include "meta/scenes/items/MetaSceneItemCompletedParticle.h"

// What the number of an animation event means in the skeleton of a scene item.
enum class MetaSpineEventType {
  None = -1,
  DefaultHaptic = 0,
  LightHaptic = 1,
  Audio1 = 10,
  Audio2 = 12,
  Audio3 = 13,
  Audio4 = 14,
  Audio5 = 15,
  AudioFinal = 49,
  Fx1 = 50,
  Fx2 = 51,
  Fx3 = 52,  // a reflection or glow fades in
  Fx4 = 53,
  Fx5 = 54
};

// The idle cycle of a skeleton: a starting animation, followed by a number of looping ones.
struct SpineMetaSceneItemIdleInformation {
  std::string startingAnimationReferenceAsset, loopingAnimationReferenceAsset;
  int loopCount = 1;
  bool playStartAnimationOnce = false;
};
BOOST_DESCRIBE_STRUCT(SpineMetaSceneItemIdleInformation, (),
                      (startingAnimationReferenceAsset, loopingAnimationReferenceAsset, loopCount,
                       playStartAnimationOnce))

// What every step of a scene item has.
struct AMetaSceneItemStepInformation {
  Game::Audio::AudioEnum audioEnum = Game::Audio::AudioEnum::None;
  Ref<MetaSceneItemCompletedParticle> completedParticle;
};
BOOST_DESCRIBE_STRUCT(AMetaSceneItemStepInformation, (), (audioEnum, completedParticle))

// The only step of an item that consists of playables.
struct MultiplePlayableMetaSceneItemStepInformation : AMetaSceneItemStepInformation {
  Vec3 progressParticleOffset;
};
BOOST_DESCRIBE_STRUCT(MultiplePlayableMetaSceneItemStepInformation, (AMetaSceneItemStepInformation),
                      (progressParticleOffset))

// A step that is one skeleton animation. Its first frame is the state before it, its last frame the state after it.
struct SpineMetaScenePlayableInformation : AMetaSceneItemStepInformation {
  Engine::MeshPart completedParticleMeshShapeType = Engine::MeshPart::Triangle;
  std::string animationReferenceAsset;
  bool continueWithIdle = false;
  SpineMetaSceneItemIdleInformation spineMetaSceneItemIdleInformation;
  bool useCustomSkinName = false;
  std::string skinName;
  bool hasCustomAnimationSpeedMultiplier = false;
  float customAnimationSpeedMultiplier = 1;

  float Speed(float playSpeedMultiplier) const {
    return playSpeedMultiplier * (hasCustomAnimationSpeedMultiplier ? customAnimationSpeedMultiplier : 1);
  }
};
BOOST_DESCRIBE_STRUCT(SpineMetaScenePlayableInformation, (AMetaSceneItemStepInformation),
                      (completedParticleMeshShapeType, animationReferenceAsset, continueWithIdle,
                       spineMetaSceneItemIdleInformation, useCustomSkinName, skinName,
                       hasCustomAnimationSpeedMultiplier, customAnimationSpeedMultiplier))

// A skeleton step that also says where the progress trail starts.
struct SpineMetaSceneItemStepInformation : SpineMetaScenePlayableInformation {
  std::string progressParticleBone;
  Vec3 progressParticleBoneOffset;
};
BOOST_DESCRIBE_STRUCT(SpineMetaSceneItemStepInformation, (SpineMetaScenePlayableInformation),
                      (progressParticleBone, progressParticleBoneOffset))

// One still pose of a skeleton.
struct AnimationInfo {
  std::shared_ptr<const Engine::SkeletonData> skeletonDataAsset;
  std::string animationReferenceAsset;
  float animationNormalizedTime = 0;
  bool useCustomSkinName = false;
  std::string skinName;
};
BOOST_DESCRIBE_STRUCT(AnimationInfo, (),
                      (skeletonDataAsset, animationReferenceAsset, animationNormalizedTime, useCustomSkinName,
                       skinName))

// A set of axes.
enum class Vector3ScaleType { None = 0, ScaleX = 1, ScaleY = 2, ScaleZ = 4, All = 7 };
BOOST_DESCRIBE_ENUM(Vector3ScaleType, None, ScaleX, ScaleY, ScaleZ, All)

// A step that fades one pose into another behind a moving particle effect.
struct SpineTransitionMetaSceneItemStepInformation : AMetaSceneItemStepInformation {
  std::string progressParticleBone;
  Vec3 progressParticleBoneOffset;
  AnimationInfo from, to;
  Vec2 particleStartPos, particleEndPos;  // in the world
  Vec2 particleScale{1, 1};               // at the start and at the end
  Vector3ScaleType particleScaleType = Vector3ScaleType::All;
  float particleMoveSpeed = 1;  // world units per second
  Engine::Curve fxMoveCurve = Engine::Curve::Linear();
  Engine::MeshPart completedParticleMeshShapeType = Engine::MeshPart::Triangle;
  bool hasBakeObjectDiscreteSpeed = false;  // the old pose fades at a speed of its own
  int bakeObjectDiscreteSpeed = 1;
  Engine::Curve bakeObjectDiscreteCurve = Engine::Curve::Linear();
};
BOOST_DESCRIBE_STRUCT(SpineTransitionMetaSceneItemStepInformation, (AMetaSceneItemStepInformation),
                      (progressParticleBone, progressParticleBoneOffset, from, to, particleStartPos, particleEndPos,
                       particleScale, particleScaleType, particleMoveSpeed, fxMoveCurve, completedParticleMeshShapeType,
                       hasBakeObjectDiscreteSpeed, bakeObjectDiscreteSpeed, bakeObjectDiscreteCurve))
