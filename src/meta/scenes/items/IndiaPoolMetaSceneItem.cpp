/*
 * Fills a pool by driving two values on its water images, the alpha and the level. A play sets
 * both to their start, runs the two tweens in one sequence, then plays the completion effect and
 * reports the end through CompletePlay. A forced last frame goes through PlayIdle instead, so it
 * looks the same as the idle state.
 */
#include "meta/scenes/items/IndiaPoolMetaSceneItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(IndiaPoolMetaSceneItem);

void IndiaPoolMetaSceneItem::OnCreated() {
  if (!poolWaterMaterial) return;
  for (const Ref<Engine::Graphic>& image : poolWaterImages) image->material = poolWaterMaterial;
}

void IndiaPoolMetaSceneItem::Play(const MetaSceneItemPlayParams& params) {
  if (BeginPlay(params).forceLastFrame) {
    PlayIdle();
    return CompletePlay();
  }
  using Self = IndiaPoolMetaSceneItem;
  // Both start values are set at once because the level tween may begin later than the fade; until
  // then the images would show their old level.
  SetWaterLevel(materialStepMinMax.x);
  SetWaterAlpha(0);
  const auto empty = [this] { return materialStepMinMax.x; };
  const auto transparent = [] { return 0.0f; };
  // Both tweens end together: with a duration of 2 and a gap of 0.5 the fade runs from 0 to 2 and
  // the level from 0.5 to 2. The gap must not exceed the duration.
  Engine::Tweens::NewSequence()
      .Append(Engine::Tweens::To(this, transparent, &Self::SetWaterAlpha, 1, animationDuration))
      .Insert(gapBetweenFadeAndStepChange, Engine::Tweens::To(this, empty, &Self::SetWaterLevel, materialStepMinMax.y,
                                                              animationDuration - gapBetweenFadeAndStepChange))
      .BindTo(this)
      .OnComplete(this, [this] {
        PlayAllMetaSceneCompletedParticle();
        CompletePlay();
      });
}

void IndiaPoolMetaSceneItem::PlayIdle() {
  SetWaterAlpha(1);
  SetWaterLevel(materialStepMinMax.y);
}

void IndiaPoolMetaSceneItem::PlayItemCompleteParticle(const Action<>& onComplete) {
  if (!PlayParams().isPlayingForReplay) StartProgressTrail(onComplete);
}

void IndiaPoolMetaSceneItem::PlayAllMetaSceneCompletedParticle() {
  if (completedParticle) completedParticle->Play();
}

void IndiaPoolMetaSceneItem::SetWaterLevel(float level) {
  for (const Ref<Engine::Graphic>& image : poolWaterImages) image->color.r = level;
}

void IndiaPoolMetaSceneItem::SetWaterAlpha(float alpha) {
  for (const Ref<Engine::Graphic>& image : poolWaterImages) image->SetAlpha(alpha);
}
