#include "events/rush/RushEventUIItem.h"

#include "board/effects/RewardSpriteManager.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(RushEventUIItem);

void RushEventUIItem::OnCreated() {
  rewardButton->Clicked.Add(this, [this] {
    if (_rank == 1) RewardButtonClicked.Raise(*rewardButton);
  });
}

void RushEventUIItem::UpdateView(int rank, const std::string& name, int score, bool isMyPlayer,
                                 const std::optional<Game::MenuRewards::EventTypeAmount>& reward) {
  _rank = rank;
  rankText->text = Engine::ToText(rank);
  rankBackground->GetObject().SetActive(false);
  // STAND-IN: with the premium season pass the player's name needs MakeTextForPremiumUser and a shine.
  playerNameText->text = name;
  playerScoreText->text = Engine::ToText(score);
  myPlayerBackgroundGo->SetActive(isMyPlayer);

  rewardImage->GetObject().SetActive(reward.has_value());
  rewardAmountText->text = reward && reward->Amount > 1 ? Format("x{}", reward->Amount) : "";
  if (reward) rewardImage->sprite = RewardSpriteManager::GetRewardSprite(reward->EventRewardType);
}

void RushEventUIItem::ShowRankBadge(const Engine::Sprite& badge) {
  rankBackground->sprite = badge;
  rankBackground->GetObject().SetActive(true);
  rankText->text = "";
}
