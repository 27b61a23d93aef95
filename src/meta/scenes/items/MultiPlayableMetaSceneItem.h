#pragma once
#include <vector>

#include "meta/scenes/items/MetaSceneItemPlayables.h"

// When and how one piece starts.
struct PlayableInformation {
  Ref<AMetaSceneItemPlayable> metaSceneItemPlayable;
  float delay = 0;  // unscaled seconds from the start of its group
  bool playFirstFrameOnly = false;
  std::vector<Ref<AMetaSceneItemPlayable>> playablesToBeHidden;
};
BOOST_DESCRIBE_STRUCT(PlayableInformation, (), (metaSceneItemPlayable, delay, playFirstFrameOnly, playablesToBeHidden))

// Pieces that play side by side. The group ends when its finishing piece does.
struct PlayableInformationGroup {
  int finishingPlayableIndex = 0;
  std::vector<PlayableInformation> playableInformations;

  const PlayableInformation& Finishing() const { return playableInformations.at(finishingPlayableIndex); }
};
BOOST_DESCRIBE_STRUCT(PlayableInformationGroup, (), (finishingPlayableIndex, playableInformations))

// A scene item made of several pieces, which play in groups, one group after another. It animates once in its life.
class MultiPlayableMetaSceneItem : public AMetaSceneItem {
 public:
  MultiplePlayableMetaSceneItemStepInformation metaSceneItemStepInformation;
  std::vector<PlayableInformationGroup> playableInformationGroups;

  void Play(const MetaSceneItemPlayParams& params) override;
  void PlayIdle() override { ForEachPlayable(&AMetaSceneItemPlayable::PlayIdle); }
  void PlayItemCompleteParticle(const Action<>& onComplete) override { StartProgressTrail(onComplete); }
  void PlayAllMetaSceneCompletedParticle() override {
    ForEachPlayable(&AMetaSceneItemPlayable::PlayAllMetaSceneCompletedParticle);
  }
  float GetAnimationDurationForGivenStep(int stepIndex) const override;
  void StopIdles() override { ForEachPlayable(&AMetaSceneItemPlayable::StopIdle); }
  void PlayFirstFrameOnly() override { ForEachPlayable(&AMetaSceneItemPlayable::PlayFirstFrameOnly); }

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  Vec3 ProgressTrailOrigin() override;

 private:
  void ForEachPlayable(void (AMetaSceneItemPlayable::*operation)());
  void ShowFinalState();
  Engine::Task<> PlayGroups();

  std::vector<Engine::Tween> _playableDelayTweens;
  Engine::Routine _delayedPlayRoutine;
  std::size_t _nextGroup = 0, _finishedGroups = 0;
  bool _wasInterrupted = false;

  BOOST_DESCRIBE_CLASS(MultiPlayableMetaSceneItem, (AMetaSceneItem),
                       (metaSceneItemStepInformation, playableInformationGroups), (), ())
};
