#pragma once
#include <span>

#include "engine/base/Curve.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"

// Base of the reward items that fly to a counter of the currency bar.
class HudRewardAnimationUIItemBase : public BaseRewardAnimationUIItem {
 public:
  // Flies from a local position to `target`, which has the same parent, and raises OnReachedTarget there.
  virtual Engine::Sequence Play(Vec3 startLocalPosition, const Object& target, float delay) = 0;
  virtual float DurationFromPathBySpeed(std::span<const Vec3> points, float speed) const;
  virtual void KillTweens() { MoveSequence.Kill(); }

  void Initialize(::EventRewardType rewardType, int amount, bool isTimed) override;
  void ResetItem() override;

 protected:
  void PrepareFlight(Vec3 startLocalPosition);

 private:
  BOOST_DESCRIBE_CLASS(HudRewardAnimationUIItemBase, (BaseRewardAnimationUIItem), (), (), ())
};

// Base of the counter items that rise a little and then follow a curve to their counter.
class CurvedHudRewardAnimationUIItem : public HudRewardAnimationUIItemBase {
 public:
  float startMoveDuration = 0, startMoveYOffset = 0;
  Engine::Ease startMoveEase;
  float moveSpeed = 1;      // canvas units a second
  Engine::Curve moveCurve;  // the share of the height that is reached after a share of the way
  Engine::Ease moveEase;
  float endScale = 1;
  Engine::Ease endScaleEase;

 protected:
  // Starts MoveSequence with the wait and the rise, and gives the duration of the flight that follows.
  float BeginWithRise(Vec3 start, const Object& target, float delay);
  void AppendFlight(Vec3 start, const Object& target, float duration);  // It ends with the landing.

 private:
  float _flownPart = 0;

  BOOST_DESCRIBE_CLASS(CurvedHudRewardAnimationUIItem, (HudRewardAnimationUIItemBase),
                       (startMoveDuration, startMoveYOffset, startMoveEase, moveSpeed, moveCurve, moveEase, endScale,
                        endScaleEase),
                       (), ())
};
