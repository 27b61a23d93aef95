#pragma once
#include "engine/canvas/Image.h"
#include "social/leaderboards/widgets/LeaderboardUIItemPlayer.h"

// A player's row with the reward of its rank: the reward itself, or a chest when there are several.
class LeaderboardUIItemPlayerWithTeamAndReward : public LeaderboardUIItemPlayerWithTeam {
 public:
  Ref<Engine::Image> rewardImage;
  Ref<GenericButton> rewardButton;
  Ref<Engine::Label> rewardAmountText;
  Engine::Sprite goldenChestSprite, silverChestSprite, bronzeChestSprite;

  // A chest was tapped: its row and the button that the tooltip points to.
  Event<LeaderboardUIItem&, GenericButton&> RewardButtonClicked;

  void OnCreated() override;

 protected:
  void OnInitialized(const RankingEntry& entry) override;

 private:
  void ShowReward(const RankingEntry& entry);

  BOOST_DESCRIBE_CLASS(LeaderboardUIItemPlayerWithTeamAndReward, (LeaderboardUIItemPlayerWithTeam),
                       (rewardImage, rewardButton, rewardAmountText, goldenChestSprite, silverChestSprite,
                        bronzeChestSprite),
                       (), ())
};
