#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

namespace Game::MetaScene {

// The request to play one step of a scene item.
struct MetaSceneItemPlayParams {
  int stepIndex = 0;
  bool forceLoop = false;
  bool isPlayingForReplay = false;
  float playSpeedMultiplier = 1;
  bool forceLastFrame = false;  // shows the final state at once
  bool ignorePlayingCompleteParticleWhenComplete = false;
  Action<> OnComplete;

  // Only a purchase plays the step's sound and completion particle.
  bool HasEffects() const {
    return !isPlayingForReplay && !ignorePlayingCompleteParticleWhenComplete && !forceLastFrame;
  }
};

}  // namespace Game::MetaScene

using Game::MetaScene::MetaSceneItemPlayParams;

// Base of every moving or changing piece of a meta scene. The menu is blocked while it waits for an item, so an item
// that is hidden never keeps a callback waiting.
class AMetaSceneItem : public Component {
 public:
  std::string id;  // for the designer only

  virtual void Play(const MetaSceneItemPlayParams& params) = 0;
  virtual void PlayIdle() {}
  // Sends a trail to the progress bar of the home page and calls back when it has arrived.
  virtual void PlayItemCompleteParticle(const Action<>& onComplete) { onComplete(); }
  virtual void PlayAllMetaSceneCompletedParticle() {}
  virtual float GetAnimationDurationForGivenStep(int /*stepIndex*/) const { return -1; }
  virtual void StopIdles() {}
  virtual void SetIdleMetaSceneItem() { _isIdleMetaSceneItem = true; }
  virtual void PlayFirstFrameOnly() {}

  bool IsIdleMetaSceneItem() const { return _isIdleMetaSceneItem; }

 protected:
  // Stores the request. A hidden item cannot animate, so its request gets forceLastFrame.
  const MetaSceneItemPlayParams& BeginPlay(const MetaSceneItemPlayParams& params);
  const MetaSceneItemPlayParams& PlayParams() const { return _metaSceneItemPlayParams; }
  void CompletePlay();  // calls OnComplete, once

  void StartProgressTrail(const Action<>& onArrived);
  virtual Vec3 ProgressTrailOrigin();  // in the world

  void OnSwitched(bool enabled) override;

 private:
  Engine::Task<> SendProgressTrail();
  void OnProgressTrailArrived() { std::exchange(_onMetaParticleComplete, nullptr)(); }

  MetaSceneItemPlayParams _metaSceneItemPlayParams;
  Action<> _onComplete, _onMetaParticleComplete;
  bool _isIdleMetaSceneItem = false;

  BOOST_DESCRIBE_CLASS(AMetaSceneItem, (Component), (id), (), ())
};
