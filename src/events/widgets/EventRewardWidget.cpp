/*
 * Fills a reward widget with a pooled picture and keeps the data, so another widget can copy it.
 * The tooltip button is shown for one reward type only, and its click sends a signal with the
 * widget's position.
 */
#include "events/widgets/EventRewardWidget.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/rewards/items/MenuPoolManager.h"
#include "ui/level/start/DoubleBoosterTooltip.h"

ENGINE_COMPONENT(EventRewardWidget);

void EventRewardWidget::OnCreated() {
  tooltipButton->Clicked.Add(this, [this] {
    // Read at the click, because the widget may have moved since its creation.
    const Vec3 position = GetTransform().Position();
    Signals::Get<RequestShowDoubleBoosterTooltip>().Dispatch(
        std::make_shared<DoubleBoosterTooltipProperties>(position.x, position.y, tooltipButton, nullptr, nullptr));
  });
}

void EventRewardWidget::SetData(const EventTypeAmount& rewardData) {
  _rewardData = rewardData;
  const EventRewardType type = _rewardData.EventRewardType;
  MenuPoolManager& pool = *MenuPoolManager::Instance();
  // The old picture goes back before a new one is taken, and the field no longer refers to it.
  if (CurrentItem) pool.ReturnRewardVisualItemToPool(*std::exchange(CurrentItem, nullptr));
  tooltipButton->GetObject().SetActive(type == EventRewardType::DoubleBoosterTimed);
  CurrentItem =
      pool.GetRewardVisualItemFromPool(type, GetObject(), _rewardData.Amount, Game::Common::IsTimedReward(type));
}
