#pragma once
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "meta/scenes/items/MetaSceneItemPlayables.h"
#include "meta/scenes/items/SpineMetaSceneItem.h"

// The alpha of a reflection or glow that stays hidden until the event Fx3 of an animation.
class ReflectionFade : public Tracked {
 public:
  Action<float> setAlpha;

  void Begin(float duration, bool isFinalState);
  void OnEvent(const Engine::AnimationEvent& event);

 private:
  float _currentFXDuration = 0;
  Engine::Tween _fadeTween;
};

// Base of skeleton items with one step and a reflection.
class AReflectionMetaSceneItem : public SpineMetaSceneItem {
 public:
  SpineMetaSceneItemStepInformation spineMetaSceneItemStepInformation;
  float reflectionFXDuration = 0.5f;  // at normal speed

  void Play(const MetaSceneItemPlayParams& params) override;
  void PlayFirstFrameOnly() override {}
  void OnCreated() override;

 protected:
  virtual void SetReflectionAlpha(float alpha) = 0;
  const SpineMetaSceneItemStepInformation& StepAt(int) const override { return spineMetaSceneItemStepInformation; }
  void OnTrackEntryEvent(const Engine::SkeletonEntry& entry, const Engine::AnimationEvent& event) override;

 private:
  ReflectionFade _reflection;

  BOOST_DESCRIBE_CLASS(AReflectionMetaSceneItem, (SpineMetaSceneItem),
                       (spineMetaSceneItemStepInformation, reflectionFXDuration), (), ())
};

// A boat with its reflection on the water.
class VeniceGondolaMetaSceneItem : public AReflectionMetaSceneItem {
 public:
  Ref<Engine::Image> reflectionFXImage;

  void OnCreated() override;

 protected:
  void SetReflectionAlpha(float alpha) override { reflectionFXImage->SetAlpha(alpha); }

 private:
  BOOST_DESCRIBE_CLASS(VeniceGondolaMetaSceneItem, (AReflectionMetaSceneItem), (reflectionFXImage), (), ())
};

// A fire with the glow that it casts.
class EgyptFireMetaSceneItem : public AReflectionMetaSceneItem {
 public:
  Ref<Engine::CanvasGroup> reflectionFXCanvasGroup;

 protected:
  void SetReflectionAlpha(float alpha) override { reflectionFXCanvasGroup->alpha = alpha; }

 private:
  BOOST_DESCRIBE_CLASS(EgyptFireMetaSceneItem, (AReflectionMetaSceneItem), (reflectionFXCanvasGroup), (), ())
};

// A piece that is a lamp with its reflection on the water.
class VeniceLightPlayable : public SpineMetaSceneItemPlayable {
 public:
  // These two replace the values of the step.
  bool continueWithIdle = false;
  SpineMetaSceneItemIdleInformation spineMetaSceneItemIdleInformation;
  Ref<Engine::Image> reflectionFXImage;
  float reflectionFXDuration = 0.5f;

  void Play(const MetaSceneItemPlayParams& params) override;
  void PlayFirstFrameOnly() override {}
  void OnCreated() override;

 protected:
  void OnTrackEntryEvent(const Engine::SkeletonEntry& entry, const Engine::AnimationEvent& event) override;

 private:
  ReflectionFade _reflection;

  BOOST_DESCRIBE_CLASS(VeniceLightPlayable, (SpineMetaSceneItemPlayable),
                       (continueWithIdle, spineMetaSceneItemIdleInformation, reflectionFXImage, reflectionFXDuration),
                       (), ())
};
