/*
 * Builds and controls the tweens that make an item shake, turn and scale. The shakes before and on
 * damage are built at first use, kept and restarted, while the animation for a piece that cannot
 * be linked is built anew each time and killed. Several of them move the same container, so a new
 * one first stops the others, and the callbacks on pause and kill bring the item back to rest.
 */
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardLooks.h"
#include "board/items/Cell.h"
#include "board/items/ItemMeta.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/SortingOrders.h"
#include "guidance/haptics/HapticManager.h"

using Engine::Ease;
using Game::Common::Constants::InitialVisualContainerScale;
namespace Tweens = Engine::Tweens;

void Cell::ActivateBeforeDamageAnimation() {
  if (BeforeDamageSequence) {
    BeforeDamageSequence.Restart();
    return;
  }
  const Transform& sprite = GetVisualSpriteTransform();
  BeforeDamageSequence =
      Tweens::NewSequence()
          .Append(Tweens::Scale(sprite, BeforeDamageScaleAmount, 1.5f))
          .Join(Tweens::ShakePosition(sprite, BeforeDamageShakeVector, 5, 26, 45, false).SetEase(Ease::InOutBounce))
          .Keep();
}

void Cell::StopShakeTweens() {
  // The damage shakes are only paused because they are used again. The other sequence is killed,
  // which runs its callback and restores the sorting order and the pose.
  _playOnDamageShakeAnim1X1.Pause();
  _playOnDamageShakeAnimBigCell.Pause();
  PlayNotLinkableAnim.Kill();
}

void Cell::PlayOnDamageShakeAnimation() {
  StopShakeTweens();
  // The reference picks the member to fill, so the tween built below is stored and found again on
  // the next call.
  Engine::Tween& shake = IsBigItem() ? _playOnDamageShakeAnimBigCell : _playOnDamageShakeAnim1X1;
  if (shake) {
    shake.Restart();
    return;
  }
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  // The multiplier scales times, delays and angles alike, which keeps the turns in step with the
  // swing. It is read when the tween is built, so a later change does not reach a kept one.
  const float m = constants.cellOnDamageDurationMultiplier;
  const auto swing = [&] {
    return Tweens::ShakePosition(visualContainer, constants.cellOnDamageShakeVector / InitialVisualContainerScale.x,
                                 m * 0.3f, constants.cellOnDamageVibrato, 0);
  };
  const auto comeToRest = [this] {
    visualContainer->GetTransform().SetLocalPosition({});
    visualContainer->GetTransform().SetLocalRotation({});
  };
  if (IsBigItem()) {
    shake = swing().OnPause(this, comeToRest).Keep();
    return;
  }
  const auto turn = [&](Vec3 to, float seconds, float delay, Ease ease) {
    return Tweens::RotateLocal(visualContainer, to, m * seconds).SetDelay(m * delay).SetEase(ease);
  };
  // Each delay equals the duration of the turn before it. The turns take 0.045 + 0.09 + 0.066 +
  // 0.066 + 0.033 = 0.3 seconds before scaling, as long as the swing.
  shake = Tweens::NewSequence()
              .Append(swing())
              .Join(turn(NotLinkableRotatePart1Vector * m, 0.045f, 0, Ease::OutSine))
              .Join(turn(-NotLinkableRotatePart1Vector * m, 0.09f, 0.045f, Ease::InOutSine))
              .Join(turn(NotLinkableRotatePart2Vector * m, 0.066f, 0.09f, Ease::InOutSine))
              .Join(turn(-NotLinkableRotatePart2Vector * m, 0.066f, 0.066f, Ease::InOutSine))
              .Join(turn({}, 0.033f, 0.066f, Ease::InOutSine))
              .OnPause(this, comeToRest)
              .Keep();
}

void Cell::PlayNotLinkableAnimation(bool) {
  if (!CanPlayNotLinkableAnimation()) return;
  // This must come before the sorting order is read below. A sequence still running has raised the
  // order, and killing it puts the old value back; otherwise the raised value would be remembered
  // as the normal one.
  StopShakeTweens();

  const bool hasSkeleton =
      BoardUtils::GetSpineAnimationForCellType(ItemId()) != SpineAnimationType::None && SpineController;
  Object* shaken = visualContainer.Get();
  // A ticket box moves only its skeleton or sprite, not the whole container.
  if (ItemId() == static_cast<int>(ObstacleType::TicketBox))
    shaken = hasSkeleton ? &SpineController->GetObject() : &visualSpriteRenderer->GetObject();

  const int order = hasSkeleton ? SpineController->GetSortingOrder() : visualSpriteRenderer->order;
  const auto setOrder = [this, hasSkeleton](int to) {
    if (!hasSkeleton)
      visualSpriteRenderer->order = to;
    else if (SpineController)
      SpineController->SetSortingOrder(to);
  };
  setOrder(ConstantsManager::SortingOrders().cellPlayNotLinkable);

  PlayNotLinkableAnim = Tweens::NewSequence();
  if (IsBigCell()) {
    const ParticleConstants& constants = ConstantsManager::ParticleConstants();
    PlayNotLinkableAnim.Append(
        Tweens::ShakePosition(shaken, constants.notLinkableAnim2X2ShakeVector / InitialVisualContainerScale.x,
                              constants.notLinkableShakeAndPunchDuration, constants.notLinkableAnim2X2ShakeVibrato, 0));
  } else {
    const auto turn = [&](Vec3 to, float seconds, Ease ease) {
      PlayNotLinkableAnim.Append(Tweens::RotateLocal(shaken, to, seconds).SetEase(ease));
    };
    // The turns follow one another, swinging 14 degrees to each side, then 8.5, and back to 0
    // within 0.3 seconds.
    turn(NotLinkableRotatePart1Vector, 0.045f, Ease::OutSine);
    turn(-NotLinkableRotatePart1Vector, 0.09f, Ease::InOutSine);
    turn(NotLinkableRotatePart2Vector, 0.066f, Ease::InOutSine);
    turn(-NotLinkableRotatePart2Vector, 0.066f, Ease::InOutSine);
    turn({}, 0.033f, Ease::InOutSine);
  }
  // The callback undoes only what was animated: the position after the shake of a big cell, the
  // rotation after the turns. The order is restored even when the shaken object is gone.
  PlayNotLinkableAnim.OnKill(this, [isBig = IsBigCell(), rest = Ref<Object>(shaken), setOrder, order] {
    setOrder(order);
    if (!rest) return;
    if (isBig)
      rest->GetTransform().SetLocalPosition({});
    else
      rest->GetTransform().SetLocalRotation({});
  });
  HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f);
}

void Cell::PlayDamageAnimation(Item& target, const Action<>& onComplete) {
  // The shake before damage runs on the sprite and must not go on under the damage animation.
  BeforeDamageSequence.Pause();
  Item::PlayDamageAnimation(target, onComplete);
}

void Cell::PlayDestroyAnimation(Item& target, const Action<>& onComplete) {
  BeforeDamageSequence.Pause();
  PlayNotLinkableAnim.Kill();
  _playOnDamageShakeAnim1X1.Pause();
  Item::PlayDestroyAnimation(target, onComplete);
}

void Cell::PlayVisualSetFreeScaleAnimation() {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  Transform& container = visualContainer->GetTransform();
  // The container shrinks at once from its present scale and then grows to the normal one. Only
  // the x part of the vector is used, for all axes.
  container.SetLocalScale(container.LocalScale() * constants.cageScaleDownVector.x);
  SetFreeFromCageScaleTween =
      Tweens::Scale(visualContainer, InitialVisualContainerScale, constants.cageFreeScaleDuration)
          .SetEase(constants.cageFreeScaleAnimationCurve);
}
