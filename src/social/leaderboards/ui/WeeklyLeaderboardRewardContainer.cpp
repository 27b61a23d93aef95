/*
 * Lays out the rewards of a podium place by their number. Initialize drops empty rewards, hides
 * the former items and then fills the single item, the pair or the chest. The stored list also
 * feeds the chest's popup, which reads it at the moment of the tap, so one click handler serves
 * later calls of Initialize too.
 */
#include "social/leaderboards/ui/WeeklyLeaderboardRewardContainer.h"

#include "engine/assets/RegisterComponent.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/RewardKinds.h"

ENGINE_COMPONENT(WeeklyLeaderboardRewardContainer);

namespace {

void ShowPodiumReward(BaseRewardAnimationUIItem& item, const EventTypeAmount& reward, float scale) {
  const bool isTimed = Game::Common::IsTimedReward(reward.EventRewardType);
  item.GetObject().SetActive(true);
  // Timed amounts are divided by 60 for display, so 1800 becomes 30; others are passed on as they
  // are.
  item.Initialize(reward.EventRewardType, isTimed ? reward.Amount / 60 : reward.Amount, isTimed);
  item.ArrangeRewardVisualWithoutBannerDisplayForNonTimedReward();
  item.GetTransform().SetLocalScale(scale);
}

}  // namespace

void WeeklyLeaderboardRewardContainer::OnCreated() {
  chestButton->Clicked.Add(this, [this] {
    const Vec3 position = chestButton->GetTransform().Position();
    Signals::Get<RequestShowRewardMiniPopup>().Dispatch(std::make_shared<RewardMiniPopupProperties>(
        chestButton, position.x, position.y, _eventTypeAmounts, false, "", 0.8f));
  });
}

void WeeklyLeaderboardRewardContainer::Initialize(std::vector<EventTypeAmount> rewards) {
  _eventTypeAmounts = std::move(rewards);
  // Done before counting, so that one real reward next to a None uses the single item and not the
  // pair.
  std::erase_if(_eventTypeAmounts, [](const auto& reward) { return reward.EventRewardType == EventRewardType::None; });
  const std::size_t count = _eventTypeAmounts.size();
  singleRewardItem->GetObject().SetActive(false);
  for (const auto& item : doubleRewardItems) item->GetObject().SetActive(false);
  // With two double items, three rewards bring up the chest, two fill the pair, and none leaves
  // everything hidden.
  chestButton->GetObject().SetActive(count > doubleRewardItems.size());
  if (count == 1) return ShowPodiumReward(*singleRewardItem, _eventTypeAmounts[0], singleRewardScale);
  if (count > doubleRewardItems.size()) return;
  for (std::size_t i = 0; i < count; ++i)
    ShowPodiumReward(*doubleRewardItems[i], _eventTypeAmounts[i], doubleRewardScale);
}
