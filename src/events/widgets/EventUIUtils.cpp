/*
 * Plays a rising, fading icon for granted rewards. The list version only schedules the single
 * version, once per reward, with growing delays. The single version takes a copy out of the pool,
 * animates it and puts it back at the end, so icons in flight at the same time never share a copy.
 */
#include "events/widgets/EventUIUtils.h"

#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/utils/RewardKinds.h"
#include "guidance/audio/AudioManager.h"

void EventUIUtils::PlayItemEarnAnimation(Object& parent, Vec2 itemPosition, RewardAnimationItems& pool,
                                         BaseRewardAnimationUIItem& templateItem,
                                         const std::vector<EventTypeAmount>& rewards, float itemScale,
                                         float delayWithBetweenRewards) {
  for (std::size_t i = 0; i < rewards.size(); ++i) {
    Vec2 position = itemPosition;
    // Several rewards alternate sides, the first to the left, so that their icons overlap less; a
    // lone one stays at the given position.
    if (rewards.size() > 1) position.x += Engine::VisualRandom().Range(0.3f, 0.5f) * (i % 2 == 1 ? 1.0f : -1.0f);
    Engine::Tweens::Call(static_cast<float>(i) * delayWithBetweenRewards, &parent,
                         [&parent, &pool, position, item = Ref(templateItem), reward = rewards[i], itemScale] {
                           PlayItemEarnAnimation(parent, position, pool, *item, reward, itemScale);
                         });
  }
}

void EventUIUtils::PlayItemEarnAnimation(Object& parent, Vec2 itemPosition, RewardAnimationItems& pool,
                                         BaseRewardAnimationUIItem& templateItem, const EventTypeAmount& reward,
                                         float itemScale) {
  AudioManager::Play(Game::Audio::AudioEnum::RewardInstantCollect);
  // A new copy is made only while all the others are in flight.
  if (pool.empty()) pool.push_back(templateItem.GetObject().Copy(&parent).Get<BaseRewardAnimationUIItem>());
  const Ref<BaseRewardAnimationUIItem> item = pool.front();
  pool.erase(pool.begin());

  Object& object = item->GetObject();
  object.SetActive(true);
  object.SetParent(&parent, false);
  object.GetTransform().SetPosition(Vec3(itemPosition));
  const bool isTimed = Game::Common::IsTimedReward(reward.EventRewardType);
  // Seconds become minutes for a timed reward: 1800 is shown as 30. Other amounts pass unchanged.
  item->Initialize(reward.EventRewardType, isTimed ? reward.Amount / 60 : reward.Amount, isTimed);
  object.GetTransform().SetLocalScale(itemScale);
  item->ArrangeRewardVisualWithoutBannerDisplayForNonTimedReward();

  item->Fade(0.1f, 1);
  Engine::Tweens::MoveLocalBy(object, {0, 125, 0}, 1).OnComplete(&parent, [item, &pool] {
    item->GetObject().SetActive(false);
    pool.push_back(item);
  });
}
