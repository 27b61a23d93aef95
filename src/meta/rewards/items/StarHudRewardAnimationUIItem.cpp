/*
 * Animates a star that rises, then turns and shrinks on its flight to a counter, with a particle
 * trail behind it. Initialize() must come before Play(), because it sets the starting scale that
 * Play() uses. The trail is borrowed from MenuParticleManager in Play(), stopped on arrival and
 * given back when the item's reset completes.
 */
#include "meta/rewards/items/StarHudRewardAnimationUIItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/utils/Looks.h"
#include "meta/rewards/items/MenuParticleManager.h"

ENGINE_COMPONENT(StarHudRewardAnimationUIItem);

void StarHudRewardAnimationUIItem::Initialize(::EventRewardType rewardType, int amount, bool isTimed) {
  CurvedHudRewardAnimationUIItem::Initialize(rewardType, amount, isTimed);
  // The star is pooled, so a scale from an earlier box has to be cleared.
  _additionalScale = 1;
}

void StarHudRewardAnimationUIItem::Initialize(::EventRewardType rewardType, int amount, bool isTimed, Rect box) {
  Initialize(rewardType, amount, isTimed);
  // A box 3 units wide and an image 1.5 units wide give a scale of 2. A box without width keeps
  // the scale at 1.
  if (box.width > 0) _additionalScale = box.width / RewardVisual->image->GetRect().WorldBounds().width;
}

Engine::Sequence StarHudRewardAnimationUIItem::Play(Vec3 startLocalPosition, const Object& target, float delay) {
  const float duration = BeginWithRise(startLocalPosition, target, delay);
  Object& visual = RewardVisual->GetObject();
  visual.GetTransform().SetLocalScale(_additionalScale);
  ToggleAmount(false);  // The amount text of the controller shows the number.

  // A trail left from an earlier Play() goes back first, since the next line overwrites the only
  // reference to it.
  MenuParticleManager::ReturnUIParticleToPool(_cachedTrailParticle);
  _cachedTrailParticle = MenuParticleManager::GetUIParticleFromPool(MenuParticleType::Star_Rod_Heavy, GetObject());
  _cachedTrailParticle->GetObject().SetFirstSibling();

  MoveSequence
      .Join(Engine::Tweens::Scale(visual, _additionalScale + startAdditionalMoveScale, startMoveDuration)
                .SetEase(startMoveEase))
      .AppendCall(this, [this] { Game::Common::PlayAtPosition(*_cachedTrailParticle, GetTransform().Position()); });
  AppendFlight(startLocalPosition, target, duration);
  return MoveSequence
      .Join(Engine::Tweens::RotateLocal(GetObject(), {0, 0, rotateAngleInDegrees}, duration, Engine::Turn::Full)
                .SetEase(rotateEase))
      .Join(Engine::Tweens::Scale(visual, endScale, duration).SetEase(endScaleEase));
}

void StarHudRewardAnimationUIItem::FireReachedTargetEvent() {
  if (_cachedTrailParticle) {
    _cachedTrailParticle->Stop();
    // Set before the base class handles the arrival, so the interval covers the particles that are
    // still fading.
    disableInterval = Game::Common::GetLongestLifetime(*_cachedTrailParticle);
  }
  CurvedHudRewardAnimationUIItem::FireReachedTargetEvent();
}

void StarHudRewardAnimationUIItem::ResetItemCompleted() {
  CurvedHudRewardAnimationUIItem::ResetItemCompleted();
  // The reference is cleared in the same step, so the same trail is not returned twice.
  MenuParticleManager::ReturnUIParticleToPool(std::exchange(_cachedTrailParticle, nullptr));
}
