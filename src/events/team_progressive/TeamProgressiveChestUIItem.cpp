/*
 * Shows one chest in one of two looks, chosen in UpdateView by whether the score has reached the
 * target, and keeps the rewards given there so that a later tap can pass them on.
 */
#include "events/team_progressive/TeamProgressiveChestUIItem.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(TeamProgressiveChestUIItem);

void TeamProgressiveChestUIItem::OnCreated() {
  rewardButton->Clicked.Add(this, [this] {
    // A chest with a single reward, or one that UpdateView has not filled yet, ignores the tap.
    if (_rewards.size() >= 2)
      RewardButtonClicked.Raise(_rewards, *transformToBeUsedForMiniPopup, *rewardButton, _targetValue, _isCompleted);
  });
}

void TeamProgressiveChestUIItem::UpdateView(const std::vector<Game::MenuRewards::EventTypeAmount>& rewards,
                                            int targetValue, int current, bool claimed, bool claimable) {
  _rewards = rewards;
  _targetValue = targetValue;
  _isClaimable = claimable;
  _isCompleted = current >= targetValue;
  target->text = Engine::ToText(targetValue);
  targetGO->SetActive(!_isCompleted);
  claimButton->GetObject().SetActive(_isCompleted);
  claimButton->interactable = !claimed;
  chestImage->sprite = _isCompleted ? unclaimedChestSprite : claimedChestSprite;
  SetClaimed(claimed);
}

void TeamProgressiveChestUIItem::SetClaimed(bool claimed) {
  claimGO->SetActive(!claimed);
  claimedGO->SetActive(claimed);
}
