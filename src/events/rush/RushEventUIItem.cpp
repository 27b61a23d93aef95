/*
 * Fills one row of the ranking and passes on clicks on its reward. UpdateView() stores the rank
 * that the click handler tests later, so one handler serves the row at whatever rank it shows.
 * ShowRankBadge() must come after UpdateView(), which hides the badge and writes the number again.
 */
#include "events/rush/RushEventUIItem.h"

#include "engine/assets/RegisterComponent.h"
#include "meta/rewards/RewardSpriteManager.h"
#include "sdk/core/util/UserUtils.h"

ENGINE_COMPONENT(RushEventUIItem);

void RushEventUIItem::OnCreated() {
  rewardButton->Clicked.Add(this, [this] {
    // _rank starts at -1, so clicks before the first UpdateView() raise nothing.
    if (_rank == 1) RewardButtonClicked.Raise(*rewardButton);
  });
}

void RushEventUIItem::UpdateView(int rank, const std::string& name, int score, bool isMyPlayer,
                                 const std::optional<Game::MenuRewards::EventTypeAmount>& reward) {
  _rank = rank;
  rankText->text = Engine::ToText(rank);
  rankBackground->GetObject().SetActive(false);
  playerNameText->text = name;
  const std::string premiumLook = isMyPlayer ? GetPremiumCosmeticKey(UserUtils::UserId(), "") : "";
  _nameStyle.Apply(*playerNameText, premiumLook);
  nameShineGo->SetActive(!premiumLook.empty());
  playerScoreText->text = Engine::ToText(score);
  myPlayerBackgroundGo->SetActive(isMyPlayer);

  rewardImage->GetObject().SetActive(reward.has_value());
  // An amount of 1 shows the picture alone; 5 shows "x5".
  rewardAmountText->text = reward && reward->Amount > 1 ? Format("x{}", reward->Amount) : "";
  if (reward) rewardImage->sprite = RewardSpriteManager::GetRewardSprite(reward->EventRewardType);
}

void RushEventUIItem::ShowRankBadge(const Engine::Sprite& badge) {
  rankBackground->sprite = badge;
  rankBackground->GetObject().SetActive(true);
  rankText->text = "";
}
