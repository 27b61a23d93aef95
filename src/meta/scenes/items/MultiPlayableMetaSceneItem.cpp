/*
 * Plays groups of pieces in order from one coroutine, in which delay tweens start the pieces and
 * the finishing piece of each group lets the next one begin. Two counters, groups started and
 * groups finished, carry the progress between the coroutine, the completion listeners and the
 * enable and disable handlers. If the item is disabled midway, the next enable jumps to the final
 * state.
 */
#include "meta/scenes/items/MultiPlayableMetaSceneItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(MultiPlayableMetaSceneItem);

namespace {

void StartPiece(const PlayableInformation& piece, const MetaSceneItemPlayParams& params) {
  if (piece.playFirstFrameOnly)
    piece.metaSceneItemPlayable->PlayFirstFrameOnly();
  else
    piece.metaSceneItemPlayable->Play(params);
  // Hiding comes after starting, and Play activates its piece, so the order of pieces decides what
  // stays visible: a piece that is hidden first and played later shows again.
  for (const Ref<AMetaSceneItemPlayable>& hidden : piece.playablesToBeHidden) hidden->GetObject().SetActive(false);
}

}  // namespace

void MultiPlayableMetaSceneItem::Play(const MetaSceneItemPlayParams& params) {
  if (BeginPlay(params).forceLastFrame) {
    ShowFinalState();
    return CompletePlay();
  }
  _delayedPlayRoutine.Stop();
  _delayedPlayRoutine = StartRoutine(PlayGroups());
}

void MultiPlayableMetaSceneItem::ShowFinalState() {
  // A piece with playFirstFrameOnly keeps its first frame even here.
  for (const PlayableInformationGroup& group : playableInformationGroups)
    for (const PlayableInformation& piece : group.playableInformations) StartPiece(piece, {.forceLastFrame = true});
}

Engine::Task<> MultiPlayableMetaSceneItem::PlayGroups() {
  // Play does not reset the counters, so once all groups have run another Play completes without
  // animating.
  while (_nextGroup < playableInformationGroups.size()) {
    const PlayableInformationGroup& group = playableInformationGroups[_nextGroup++];
    for (const PlayableInformation& piece : group.playableInformations) {
      const Action<> start(this, [this, &piece] { StartPiece(piece, PlayParams()); });
      // The tweens are kept so that OnDisabled can tell which pieces have not started.
      _playableDelayTweens.push_back(Engine::Tweens::Call(piece.delay, start).SetUnscaled());
    }
    // The listener stays attached, so it carries the number of its own group. A late or repeated
    // signal from group 1 cannot lower a count of 2, thanks to the maximum.
    group.Finishing().metaSceneItemPlayable->OnPlayComplete.Add(
        this, [this, count = _nextGroup] { _finishedGroups = std::max(_finishedGroups, count); });
    co_await Engine::Until([this] { return _finishedGroups >= _nextGroup; });
  }
  CompletePlay();
}

float MultiPlayableMetaSceneItem::GetAnimationDurationForGivenStep(int) const {
  float duration = 0;
  for (const PlayableInformationGroup& group : playableInformationGroups)
    duration += group.Finishing().delay + group.Finishing().metaSceneItemPlayable->GetAnimationDuration();
  // Pieces that outlast the finishing one do not count. Finishing pieces with delay 0.5 and length
  // 1, then delay 0 and length 2, give 3.5.
  return duration;
}

void MultiPlayableMetaSceneItem::ForEachPlayable(void (AMetaSceneItemPlayable::*operation)()) {
  for (const PlayableInformationGroup& group : playableInformationGroups)
    for (const PlayableInformation& piece : group.playableInformations) ((*piece.metaSceneItemPlayable).*operation)();
}

Vec3 MultiPlayableMetaSceneItem::ProgressTrailOrigin() {
  return GetTransform().Position() + metaSceneItemStepInformation.progressParticleOffset;
}

// Pieces that had not started when the item was hidden would otherwise be missing from a task that is paid for.
void MultiPlayableMetaSceneItem::OnEnabled() {
  if (!std::exchange(_wasInterrupted, false)) return;
  // With both counters at the end, a PlayGroups that is still waiting finds its condition met and
  // starts no further group.
  _nextGroup = _finishedGroups = playableInformationGroups.size();
  ShowFinalState();
}

void MultiPlayableMetaSceneItem::OnDisabled() {
  _wasInterrupted = _nextGroup > 0 && _finishedGroups < playableInformationGroups.size();
  for (const Engine::Tween& delay : std::exchange(_playableDelayTweens, {})) {
    // Must be read before Kill. It catches a piece still waiting for its delay although the
    // finishing piece of the last group is done.
    _wasInterrupted |= delay.IsActive();
    delay.Kill();
  }
}
