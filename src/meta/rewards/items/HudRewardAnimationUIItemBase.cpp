/*
 * Supplies the shared steps of flights to a counter. PrepareFlight resets the item and opens a new
 * MoveSequence, BeginWithRise adds the wait and the rise, and AppendFlight adds the curve and the
 * landing. Derived classes call the last two in that order and may join tweens of their own after
 * each.
 */
#include "meta/rewards/items/HudRewardAnimationUIItemBase.h"

#include <array>

#include "engine/tween/Tweens.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/items/RewardFeedback.h"

void HudRewardAnimationUIItemBase::Initialize(::EventRewardType rewardType, int amount, bool isTimed) {
  BaseRewardAnimationUIItem::Initialize(rewardType, amount, isTimed);
  KillTweens();
}

void HudRewardAnimationUIItemBase::ResetItem() {
  KillTweens();
  BaseRewardAnimationUIItem::ResetItem();
}

// Adds up the straight stretches between the points: (0, 0) to (300, 400) is 500 units, which at a
// speed of 1000 takes 0.5 s. Fewer than two points give 0, and speed must not be 0.
float HudRewardAnimationUIItemBase::DurationFromPathBySpeed(std::span<const Vec3> points, float speed) const {
  float length = 0;
  for (std::size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
  return length / speed;
}

void HudRewardAnimationUIItemBase::PrepareFlight(Vec3 startLocalPosition) {
  MoveSequence.Kill();
  RewardVisual->ToggleRays(false);
  GetTransform().SetLocalScale(1);
  GetTransform().SetLocalAngle(0);
  GetTransform().SetLocalPosition(startLocalPosition);
  GetObject().SetActive(true);
  RewardVisual->GetObject().SetActive(true);
  MoveSequence = Engine::Tweens::NewSequence();
}

float CurvedHudRewardAnimationUIItem::BeginWithRise(Vec3 start, const Object& target, float delay) {
  PrepareFlight(start);
  // The delay includes the rise: 0.5 with a rise of 0.3 waits 0.2. A delay no longer than the rise
  // adds no wait.
  if (delay > startMoveDuration) MoveSequence.AppendInterval(delay - startMoveDuration);
  MoveSequence.Append(Engine::Tweens::MoveLocalY(GetObject(), start.y + startMoveYOffset, startMoveDuration));
  return DurationFromPathBySpeed(std::array{start, target.GetTransform().LocalPosition()}, moveSpeed);
}

void CurvedHudRewardAnimationUIItem::AppendFlight(Vec3 start, const Object& target, float duration) {
  const Vec3 from = start + Vec3(0, startMoveYOffset), to = target.GetTransform().LocalPosition();
  const auto place = [this, from, to](float part) {
    _flownPart = part;
    // Only x is clamped, so an ease that overshoots can't carry the item sideways past the
    // counter.
    GetTransform().SetLocalPosition(
        {Engine::Lerp(from.x, to.x, Engine::Clamp01(part)), Engine::Lerp(from.y, to.y, moveCurve.At(part)), from.z});
  };
  // The tween reads its start value from here, and a former flight has left it near 1.
  _flownPart = 0;
  MoveSequence
      .Append(Engine::Tweens::To(
                  this, [this] { return _flownPart; }, place, 1, duration)
                  .SetEase(moveEase))
      .OnComplete(this, [this] {
        PlayRewardLandingHaptic();
        AudioManager::Play(Game::Audio::AudioEnum::PositiveSpecial);
        FireReachedTargetEvent();
      });
}
