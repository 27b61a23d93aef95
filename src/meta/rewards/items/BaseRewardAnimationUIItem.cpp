#include "meta/rewards/items/BaseRewardAnimationUIItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/items/MenuPoolManager.h"

ENGINE_COMPONENT(BaseRewardAnimationUIItem);

void BaseRewardAnimationUIItem::Initialize(::EventRewardType rewardType, int amount, bool isTimed) {
  _disableCall.Complete();  // The last use may still wait for its trail.
  GetTransform().SetLocalScale(_initialScale);
  GetTransform().SetLocalAngle(0);
  _eventRewardType = rewardType;
  _amount = amount;
  _isTimed = isTimed;
  disableInterval = 0;
  ReturnVisual();
  RewardVisual = MenuPoolManager::Instance()->GetRewardVisualItemFromPool(rewardType, GetObject(), amount, isTimed);
}

void BaseRewardAnimationUIItem::ReturnVisual() {
  const Ref<BaseRewardItemContainer> visual = std::exchange(RewardVisual, nullptr);
  if (visual && MenuPoolManager::Instance()) MenuPoolManager::Instance()->ReturnRewardVisualItemToPool(*visual);
}

void BaseRewardAnimationUIItem::FireReachedTargetEvent() {
  ReturnVisual();
  MoveSequence.Kill();
  OnReachedTarget.Raise(*this);
  ResetItem();
}

void BaseRewardAnimationUIItem::ResetItem() {
  ReturnVisual();
  OnReachedTarget.Clear();
  _floatAroundTween.Kill();
  MoveSequence.Kill();
  IsInUse = false;
  _disableCall.Kill();
  if (disableInterval > 0)
    _disableCall = Engine::Tweens::Call(disableInterval, this, &BaseRewardAnimationUIItem::ResetItemCompleted);
  else
    ResetItemCompleted();
}

void BaseRewardAnimationUIItem::ResetItemCompleted() {
  disableInterval = 0;
  GetTransform().SetPosition({});
  GetTransform().SetLocalAngle(0);
  GetTransform().SetLocalScale(1);
  GetObject().SetActive(false);
}

Engine::Tween BaseRewardAnimationUIItem::FloatAroundTween() {
  if (MenuRewardsManager::BlockPlayingIdleRewardAnimations()) return {};
  _floatAroundTween.Kill();
  Engine::RandomSource& random = Engine::VisualRandom();
  const Vec2 center = Vec2Int{random.Range(-10, 10), random.Range(-10, 10)};
  return _floatAroundTween = Engine::Tweens::Arc(GetObject(), center, static_cast<float>(random.Range(90, 180)), 5)
                                 .SetEase(Engine::Ease::Linear)
                                 .SetLoops(-1, Engine::LoopType::Incremental)
                                 .SetDelay(random.Range(0.0f, 0.5f));
}

void BaseRewardAnimationUIItem::StopIdleAnimations() {
  _floatAroundTween.Kill();
  if (RewardVisual) RewardVisual->StopScaleTween();
}
