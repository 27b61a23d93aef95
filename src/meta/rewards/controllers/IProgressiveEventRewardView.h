#pragma once
#include "meta/rewards/MenuRewardsData.h"

// What the reward flow needs of the progressive event's bar and animators. The event implements it on a component and
// sets `Current`; without one, the event's records complete at once. Its collect button takes touches under the input
// block when it lies below MenuRewardsManager::menuRewardsCanvas.
class IProgressiveEventRewardView {
 public:
  static inline Ref<IProgressiveEventRewardView> Current;

  virtual ~IProgressiveEventRewardView() = default;

  Event<> OnFinishedFillAnim;  // The bar has filled after LevelEventProgressAnimFinished.
  Event<> OnCollect;           // The player has collected the reward of AnimateFromTarget.

  // Flies the progress of a level into the bar.
  virtual void AnimateProgress(EventMissionType missionType, int amount, float delay, const Action<>& onComplete) = 0;
  virtual void HideProgress() = 0;

  // Flies the reward of the finished mission from the bar to the centre, and shows the collect button.
  virtual void AnimateFromTarget(EventTypeAmount reward) = 0;
  // Shows the reward of the next mission in the centre and flies it into the bar.
  virtual void AnimateFromCenter(EventTypeAmount nextReward, const Action<>& onComplete) = 0;
  // Stops both animations and hides the reward, its background and the collect button.
  virtual void HideReward() = 0;
};
