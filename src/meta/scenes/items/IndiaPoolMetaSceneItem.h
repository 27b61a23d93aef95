#pragma once
#include <vector>

#include "meta/scenes/items/AMetaSceneItem.h"
#include "meta/scenes/items/MetaSceneItemCompletedParticle.h"

// A pool that fills with water. The water material reads the level from the red channel of each image's colour.
class IndiaPoolMetaSceneItem : public AMetaSceneItem {
 public:
  Ref<MetaSceneItemCompletedParticle> completedParticle;
  std::vector<Ref<Engine::Graphic>> poolWaterImages;
  std::shared_ptr<Engine::Material> poolWaterMaterial;
  Ref<Object> progressParticlePoint;
  Vec2 materialStepMinMax{0, 1};  // the level when empty and when full
  float animationDuration = 2;
  float gapBetweenFadeAndStepChange = 0;

  void Play(const MetaSceneItemPlayParams& params) override;
  void PlayIdle() override;
  void PlayItemCompleteParticle(const Action<>& onComplete) override;
  void PlayAllMetaSceneCompletedParticle() override;
  float GetAnimationDurationForGivenStep(int) const override { return animationDuration; }

  void OnCreated() override;

 protected:
  Vec3 ProgressTrailOrigin() override { return progressParticlePoint->GetTransform().Position(); }

 private:
  void SetWaterLevel(float level);
  void SetWaterAlpha(float alpha);

  BOOST_DESCRIBE_CLASS(IndiaPoolMetaSceneItem, (AMetaSceneItem),
                       (completedParticle, poolWaterImages, poolWaterMaterial, progressParticlePoint,
                        materialStepMinMax, animationDuration, gapBetweenFadeAndStepChange),
                       (), ())
};
