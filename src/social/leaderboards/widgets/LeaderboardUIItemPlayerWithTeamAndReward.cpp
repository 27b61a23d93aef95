/*
 * Adds a reward picture to the player's row: the sprite of a single reward, or a chest for
 * several. A tap raises RewardButtonClicked only for two or more, as a single one is already fully
 * visible.
 */
#include "social/leaderboards/widgets/LeaderboardUIItemPlayerWithTeamAndReward.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/rewards/RewardSpriteManager.h"

ENGINE_COMPONENT(LeaderboardUIItemPlayerWithTeamAndReward);

void LeaderboardUIItemPlayerWithTeamAndReward::OnCreated() {
  LeaderboardUIItemPlayerWithTeam::OnCreated();
  rewardButton->Clicked.Add(this, [this] {
    if (Entry().rewards.size() >= 2) RewardButtonClicked.Raise(*this, *rewardButton);
  });
}

void LeaderboardUIItemPlayerWithTeamAndReward::OnInitialized(const RankingEntry& entry) {
  LeaderboardUIItemPlayerWithTeam::OnInitialized(entry);
  ShowReward(entry);
}

void LeaderboardUIItemPlayerWithTeamAndReward::ShowReward(const RankingEntry& entry) {
  using Game::EventSystem::ProgressiveEvent::EventRewardType;
  const auto& rewards = entry.rewards;
  const bool isSingle = rewards.size() == 1;
  // A lone reward of type None counts as nothing, just like an empty list.
  const bool hasReward = isSingle ? rewards[0].EventRewardType != EventRewardType::None : !rewards.empty();
  rewardImage->GetObject().SetActive(hasReward);
  // Text and scale are reset before the early returns, or a reused row would keep those of its
  // last entry.
  rewardAmountText->text.clear();
  rewardImage->GetTransform().SetLocalScale({1, 1, 1});
  if (!hasReward) return;
  if (isSingle) {
    const auto [rewardType, amount] = rewards[0];
    rewardImage->sprite = RewardSpriteManager::GetRewardSprite(rewardType);
    // A timed 1800 reads "30m", an amount of 5 reads "x5", and a single piece gets no text.
    if (Game::Common::IsTimedReward(rewardType))
      rewardAmountText->text = Format("{}m", amount / 60);
    else if (amount >= 2)
      rewardAmountText->text = Format("x{}", amount);
    return;
  }
  struct Chest {
    const Engine::Sprite& sprite;
    float scale;
  };
  const Chest chests[] = {{goldenChestSprite, 1}, {silverChestSprite, 0.95f}, {bronzeChestSprite, 0.9f}};
  // Rank 1 gets gold and 2 silver; rank 7 is clamped to 3 and gets bronze at scale 0.9.
  const auto& [sprite, scale] = chests[std::clamp(entry.rank, 1, 3) - 1];
  rewardImage->sprite = sprite;
  rewardImage->GetTransform().SetLocalScale({scale, scale, 1});
}
