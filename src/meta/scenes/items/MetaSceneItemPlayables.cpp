/*
 * Implements the two kinds of pieces. The skeleton piece passes its step to a SkeletonStepPlayer
 * and turns the player's completion into OnPlayComplete, while the fade piece tweens alphas itself
 * and raises the event from its tweens.
 */
#include "meta/scenes/items/MetaSceneItemPlayables.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(SpineMetaSceneItemPlayable);
ENGINE_COMPONENT(GraphicFadeMetaSceneItemPlayable);

void SpineMetaSceneItemPlayable::OnCreated() {
  _player.rules = {.freezeDelay = 0.1f, .honorsPlayStartAnimationOnce = false};
  _player.skeleton = skeletonGraphic;
  _player.onEvent = {this, &SpineMetaSceneItemPlayable::OnTrackEntryEvent};
  _player.onCompleted = {this, [this] { FireOnPlayComplete(); }};
}

void SpineMetaSceneItemPlayable::Play(const MetaSceneItemPlayParams& params) {
  // The piece may have been hidden by another piece's playablesToBeHidden.
  GetObject().SetActive(true);
  _player.Play(metaSceneItemStepInformation, params);
}

void SpineMetaSceneItemPlayable::PlayAllMetaSceneCompletedParticle() {
  // The item calls this for all its pieces, so a disabled one must not show its effect.
  if (IsEnabled()) _player.PlayCompletedParticle(metaSceneItemStepInformation);
}

float SpineMetaSceneItemPlayable::GetAnimationDuration() const {
  return skeletonGraphic->LengthOf(metaSceneItemStepInformation.animationReferenceAsset);
}

void SpineMetaSceneItemPlayable::OnTrackEntryEvent(const Engine::SkeletonEntry&, const Engine::AnimationEvent& event) {
  _player.PlayHaptic(event);
}

void GraphicFadeMetaSceneItemPlayable::Play(const MetaSceneItemPlayParams& params) {
  // The alpha is set before activation so that the graphics do not appear with an old alpha.
  SetAlpha(params.forceLastFrame ? fadeMinMax.y : fadeMinMax.x);
  GetObject().SetActive(true);
  bool isFading = false;
  for (const Ref<Engine::Graphic>& graphic : maskableGraphic) {
    // Null entries have already been logged by SetAlpha.
    if (!graphic || params.forceLastFrame) continue;
    Engine::Tweens::Fade(*graphic, fadeMinMax.y, fadeDuration * params.playSpeedMultiplier).OnComplete(this, [this] {
      FireOnPlayComplete();
    });
    isFading = true;
  }
  // Without a running fade no tween would report the end, and a group that waits for this piece
  // would not finish. This covers the forced last frame, an empty list and a list of nulls.
  if (!isFading) FireOnPlayComplete();
}

void GraphicFadeMetaSceneItemPlayable::SetAlpha(float alpha) {
  for (const Ref<Engine::Graphic>& graphic : maskableGraphic) {
    if (graphic)
      graphic->SetAlpha(alpha);
    else
      Log::Error("Null Maskable Graphic detected at : {}", GetObject().Name());
  }
}
