/*
 * Shared geometry and effects for the animators that move an item to or from the bar. Positions
 * and widths are converted into the animator's own space, so objects under different parents can
 * be compared. Fly moves the container while Resize scales a widget, which lets a sequence run
 * both at once.
 */
#include "events/progressive/level_end/AProgressiveEventAnimator.h"

#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "guidance/haptics/HapticManager.h"
#include "meta/rewards/MenuRewardControllerBase.h"

Vec3 AProgressiveEventAnimator::PlaceOf(const Object& object) const {
  return Vec3(Vec2(GetTransform().PointToLocal(object.GetTransform().Position())));
}

float AProgressiveEventAnimator::ScaleToMatch(const Object& widget, const Object& other) const {
  const auto corners = other.GetRect().WorldCorners();
  // Measures the other object's width in the animator's space. If it spans 150 units there and the
  // widget is 100 wide, the scale is 1.5.
  return (GetTransform().PointToLocal(corners[3]).x - GetTransform().PointToLocal(corners[0]).x) /
         widget.GetRect().Width();
}

// The bar may still be sliding in when the flight is planned, so the ends follow their objects.
Engine::Tween AProgressiveEventAnimator::Fly(Engine::Spline curve, const Object& from, const Object& to,
                                             const Engine::Ease& ease, bool isReversed) {
  // The tween outlives this call, so the curve is captured by value. Each update fits a fresh
  // copy, and the stored shape is never altered.
  const auto place = [this, curve, from = Ref<const Object>(from), to = Ref<const Object>(to), isReversed](float part) {
    Engine::Spline fitted = curve;
    fitted.MoveFirst(PlaceOf(*from));
    fitted.MoveLast(PlaceOf(*to));
    // Reversed, the item travels from `to` to `from`, although the curve is still fitted from
    // `from` to `to`.
    itemContainer->GetTransform().SetLocalPosition(fitted.At(isReversed ? 1 - part : part));
  };
  return Engine::Tweens::To(
             this, [] { return 0.0f; }, place, 1.0f, moveDuration)
      .SetEase(ease);
}

Engine::Tween AProgressiveEventAnimator::Resize(Object& widget, const Object& like, const Engine::Ease& ease,
                                                float multiplier) const {
  return Engine::Tweens::Scale(widget, ScaleToMatch(widget, like) * multiplier, moveDuration).SetEase(ease);
}

void AProgressiveEventAnimator::PlayParticle(MenuParticleType type, Object& anchor) const {
  MenuParticleManager::PlayParticleAtPosition(type, anchor, -1, {}, MenuRewardControllerBase::GroupIdOf(GetObject()));
}

void AProgressiveEventAnimator::FinishParticles() const {
  // Uses the same group id as PlayParticle, which ties the two together.
  MicroDelayedCall::FinishGroupInstantly(MenuRewardControllerBase::GroupIdOf(GetObject()));
}

void AProgressiveEventAnimator::PlayArrivalHaptic() { HapticManager::PlayEmphasisHaptic(0.2704f, 0.3181f, 1); }
