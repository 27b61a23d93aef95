/*
 * Keeps the pool of flying items behind one currency counter. The pool is filled on creation and
 * grows when all its items are in use. TakeItem marks an item as used, and OnHide resets the whole
 * pool.
 */
#include "meta/rewards/controllers/SubHudRewardControllerBase.h"

#include "meta/rewards/items/PooledCopy.h"

void SubHudRewardControllerBase::OnCreated() {
  for (int i = 0; i < hudRewardItemPoolSize; ++i) AddItemToPool();
  _amountLabel.Bind(amountText);
}

HudRewardAnimationUIItemBase& SubHudRewardControllerBase::AddItemToPool() {
  return *_hudRewardItemPool.emplace_back(MakePooledCopy(*hudRewardAnimationUIItemTemplate, *poolParent));
}

// An item whose trail still fades is taken last, but before the pool grows.
HudRewardAnimationUIItemBase& SubHudRewardControllerBase::TakeItem() {
  // An idle item that is still active is replaced by the next idle one, while an inactive one is
  // kept.
  HudRewardAnimationUIItemBase* taken = nullptr;
  for (const Ref<HudRewardAnimationUIItemBase>& item : _hudRewardItemPool)
    if (!item->IsInUse && (!taken || taken->GetObject().IsSetActive())) taken = item.Get();
  if (!taken) taken = &AddItemToPool();
  taken->IsInUse = true;
  return *taken;
}

void SubHudRewardControllerBase::PunchTargetTransform() {
  Object* icon = TargetTransformRef();
  if (!icon) return;
  // Remembered once, because a later punch may begin while the icon is still scaled by the one
  // before.
  if (!_initialTargetScale) _initialTargetScale = icon->GetTransform().LocalScale();
  _targetPunch.Play(icon, *_initialTargetScale, 0.4f, 0.1f, 3);
}

void SubHudRewardControllerBase::OnHide() {
  for (const Ref<HudRewardAnimationUIItemBase>& item : _hudRewardItemPool) item->ResetItem();
  _amountLabel.FadeOut(0.1f);
}
