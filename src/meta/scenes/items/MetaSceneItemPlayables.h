/*
 * Defines the common interface through which an item starts, idles and measures its pieces, with
 * one kind backed by a skeleton and one by fading graphics. The owner calls Play and then waits
 * for OnPlayComplete, which is how a piece signals that a group may end. Subclasses of the
 * skeleton kind adapt it through its player and its event hook.
 */
#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "meta/scenes/items/SkeletonStepPlayer.h"

// Base of the pieces of a MultiPlayableMetaSceneItem. Each piece has exactly one step.
class AMetaSceneItemPlayable : public Component {
 public:
  // May be raised more than once per play: a fade of three graphics raises it three times, so
  // listeners must tolerate repeats.
  Event<> OnPlayComplete;

  virtual void Play(const MetaSceneItemPlayParams& params) = 0;
  virtual void PlayIdle() = 0;
  virtual void StopIdle() = 0;
  virtual void PlayAllMetaSceneCompletedParticle() = 0;
  // In seconds at normal speed; the play speed multiplier is not applied.
  virtual float GetAnimationDuration() const = 0;
  // Shows the state before the step and starts no animation.
  virtual void PlayFirstFrameOnly() = 0;
  virtual void FireOnPlayComplete() { OnPlayComplete.Raise(); }

  BOOST_DESCRIBE_CLASS(AMetaSceneItemPlayable, (Component), (), (), ())
};

// A piece that is one skeleton animation.
class SpineMetaSceneItemPlayable : public AMetaSceneItemPlayable {
 public:
  SpineMetaScenePlayableInformation metaSceneItemStepInformation;
  Ref<Engine::SkeletonGraphic> skeletonGraphic;

  void Play(const MetaSceneItemPlayParams& params) override;
  void PlayIdle() override { _player.PlayIdle(metaSceneItemStepInformation.spineMetaSceneItemIdleInformation); }
  void StopIdle() override { _player.StopIdle(); }
  void PlayAllMetaSceneCompletedParticle() override;
  float GetAnimationDuration() const override;
  void PlayFirstFrameOnly() override { _player.ShowFirstFrame(metaSceneItemStepInformation); }

  void OnCreated() override;
  // The player is a plain member, so it learns of enabling and disabling through these two
  // forwards.
  void OnEnabled() override { _player.OnEnabled(); }
  void OnDisabled() override { _player.OnDisabled(); }

 protected:
  // An override should call this version too, because it plays the haptics of the event.
  virtual void OnTrackEntryEvent(const Engine::SkeletonEntry& entry, const Engine::AnimationEvent& event);

  // Set up in OnCreated; a subclass that wants other rules must assign them after the base
  // OnCreated, which writes its own.
  SkeletonStepPlayer _player;

 private:
  BOOST_DESCRIBE_CLASS(SpineMetaSceneItemPlayable, (AMetaSceneItemPlayable),
                       (metaSceneItemStepInformation, skeletonGraphic), (), ())
};

// A piece that fades graphics in.
class GraphicFadeMetaSceneItemPlayable : public AMetaSceneItemPlayable {
 public:
  std::vector<Ref<Engine::Graphic>> maskableGraphic;
  Vec2 fadeMinMax{0, 1};  // the hidden and the shown alpha
  float fadeDuration = 1;

  void Play(const MetaSceneItemPlayParams& params) override;
  void PlayIdle() override { SetAlpha(fadeMinMax.y); }
  // The idle state of a fade is a fixed alpha, so there is nothing to stop.
  void StopIdle() override {}
  void PlayAllMetaSceneCompletedParticle() override {}
  float GetAnimationDuration() const override { return fadeDuration; }
  void PlayFirstFrameOnly() override { SetAlpha(fadeMinMax.x); }

 private:
  void SetAlpha(float alpha);

  BOOST_DESCRIBE_CLASS(GraphicFadeMetaSceneItemPlayable, (AMetaSceneItemPlayable),
                       (maskableGraphic, fadeMinMax, fadeDuration), (), ())
};
