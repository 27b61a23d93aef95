/*
 * Adds a reflection or glow to skeleton animations, both for whole items and for a single piece.
 * Each play first resets the ReflectionFade to hidden, or to fully shown for a forced last frame,
 * and then starts the animation. The animation's events pass through the base handler to the fade,
 * which starts on Fx3 and writes its alpha through the setAlpha action installed in OnCreated.
 */
#include "meta/scenes/items/ReflectionItems.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(VeniceGondolaMetaSceneItem);
ENGINE_COMPONENT(EgyptFireMetaSceneItem);
ENGINE_COMPONENT(VeniceLightPlayable);

namespace {
constexpr SkeletonStepPlayer::Rules ReflectionRules{
    .freezeDelay = 0.1f, .honorsPlayStartAnimationOnce = false, .stopsOnEmptyIdle = false};
}

void ReflectionFade::Begin(float duration, bool isFinalState) {
  _currentFXDuration = duration;
  // A fade left from an earlier play would overwrite the alpha set below.
  _fadeTween.Kill();
  setAlpha(isFinalState ? 1 : 0);
}

void ReflectionFade::OnEvent(const Engine::AnimationEvent& event) {
  if (static_cast<MetaSpineEventType>(event.Value) != MetaSpineEventType::Fx3) return;
  // A repeated Fx3 restarts the fade from 0 instead of running two tweens on one alpha.
  _fadeTween.Kill();
  _fadeTween = Engine::Tweens::To(
      this, [] { return 0.0f; }, [this](float alpha) { setAlpha(alpha); }, 1, _currentFXDuration);
}

void AReflectionMetaSceneItem::OnCreated() {
  SpineMetaSceneItem::OnCreated();
  _player.rules = ReflectionRules;
  _reflection.setAlpha = {this, [this](float alpha) { SetReflectionAlpha(alpha); }};
}

void AReflectionMetaSceneItem::Play(const MetaSceneItemPlayParams& params) {
  // Begin comes before the base Play, since it would kill a fade started by an event of the new
  // animation. Dividing by the speed keeps the fade in step: 0.5 seconds at speed 2 become 0.25.
  _reflection.Begin(reflectionFXDuration / StepAt(0).Speed(params.playSpeedMultiplier),
                    BeginPlay(params).forceLastFrame);
  SpineMetaSceneItem::Play(params);
}

void AReflectionMetaSceneItem::OnTrackEntryEvent(const Engine::SkeletonEntry& entry,
                                                 const Engine::AnimationEvent& event) {
  SpineMetaSceneItem::OnTrackEntryEvent(entry, event);
  _reflection.OnEvent(event);
}

void VeniceGondolaMetaSceneItem::OnCreated() {
  AReflectionMetaSceneItem::OnCreated();
  // Resets the tint to white but keeps the current alpha, which belongs to the fade.
  reflectionFXImage->color = {1, 1, 1, reflectionFXImage->Alpha()};
}

void VeniceLightPlayable::OnCreated() {
  SpineMetaSceneItemPlayable::OnCreated();
  // Must follow the base OnCreated, which assigns different rules.
  _player.rules = ReflectionRules;
  // Copied once at creation, so later changes to this component's two idle fields do not reach the
  // step.
  metaSceneItemStepInformation.continueWithIdle = continueWithIdle;
  metaSceneItemStepInformation.spineMetaSceneItemIdleInformation = spineMetaSceneItemIdleInformation;
  reflectionFXImage->color = Color::White;
  _reflection.setAlpha = {this, [this](float alpha) { reflectionFXImage->SetAlpha(alpha); }};
}

void VeniceLightPlayable::Play(const MetaSceneItemPlayParams& params) {
  _reflection.Begin(reflectionFXDuration / metaSceneItemStepInformation.Speed(params.playSpeedMultiplier),
                    params.forceLastFrame);
  SpineMetaSceneItemPlayable::Play(params);
}

void VeniceLightPlayable::OnTrackEntryEvent(const Engine::SkeletonEntry& entry, const Engine::AnimationEvent& event) {
  SpineMetaSceneItemPlayable::OnTrackEntryEvent(entry, event);
  _reflection.OnEvent(event);
}
