#pragma once
#include "events/progressive/level_end/AProgressiveEventAnimator.h"
#include "events/widgets/AnimationEventMissionWidget.h"
#include "meta/rewards/items/FloatingRewardItem.h"

// Shows the items that a level collected in the middle of the screen, doubles them under the double-rewards boost, and
// flies them into the bar.
class ProgressiveEventTargetAnimator : public AProgressiveEventAnimator {
 public:
  Ref<Engine::Image> backgroundImage;
  Ref<Object> backParticleParent;  // also the place and size of the item at the start
  Ref<Object> frontParticleParent, doubleBoosterParticleParent;
  Ref<AnimationEventMissionWidget> itemWidget;
  Engine::Spline followerSplineContainer;
  Engine::Sprite doubleBoosterSprite;
  Engine::Ease moveEaseCurve = Engine::Ease::InOutSine, scaleCurve = Engine::Ease::InOutSine;
  float showUpDuration = 0.5f, fadeTargetAmountDuration = 0.6f;
  Vec2 doubleBoosterAppearOffset, doubleBoosterPeakOffset;

  void Animate(EventMissionType missionType, int amount, float delay, const Action<>& onComplete);
  void Hide();

 private:
  void AppendShowUp();
  void AppendDoubling(int amount);
  void AppendFlight(const Action<>& onComplete);
  void ReturnDoubleBoosterItem();

  Ref<FloatingRewardItem> _doubleBoosterItem;

  BOOST_DESCRIBE_CLASS(ProgressiveEventTargetAnimator, (AProgressiveEventAnimator),
                       (backgroundImage, backParticleParent, frontParticleParent, doubleBoosterParticleParent,
                        itemWidget, followerSplineContainer, doubleBoosterSprite, moveEaseCurve, scaleCurve,
                        showUpDuration, fadeTargetAmountDuration, doubleBoosterAppearOffset, doubleBoosterPeakOffset),
                       (), ())
};
