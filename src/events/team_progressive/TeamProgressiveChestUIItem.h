#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "foundation/economy/EventTypeAmount.h"
#include "ui/widgets/controls/GenericButton.h"

// A chest above the team's bar: its target, or once that is reached, the button that opens it.
class TeamProgressiveChestUIItem : public Component {
 public:
  Ref<Engine::Image> chestImage;
  Ref<Engine::Label> target, claimText;
  Ref<Object> targetGO;  // the target with its frame
  Ref<GenericButton> claimButton, rewardButton;
  Ref<Object> transformToBeUsedForMiniPopup;
  Engine::Sprite claimedChestSprite, unclaimedChestSprite;  // closed, and open once the target is reached
  Ref<Object> claimGO, claimedGO;

  // The chest was tapped and holds several rewards: they, the place and button of the tooltip, the target and whether
  // it is reached.
  Event<std::vector<Game::MenuRewards::EventTypeAmount>, Object&, GenericButton&, int, bool> RewardButtonClicked;

  bool IsClaimable() const { return _isClaimable; }
  void UpdateView(const std::vector<Game::MenuRewards::EventTypeAmount>& rewards, int target, int current, bool claimed,
                  bool claimable);
  void SetClaimed(bool claimed);

  void OnCreated() override;

 private:
  std::vector<Game::MenuRewards::EventTypeAmount> _rewards;
  int _targetValue = 0;
  bool _isClaimable = false, _isCompleted = false;
  BOOST_DESCRIBE_CLASS(TeamProgressiveChestUIItem, (Component),
                       (chestImage, target, targetGO, claimButton, rewardButton, transformToBeUsedForMiniPopup,
                        claimedChestSprite, unclaimedChestSprite, claimGO, claimedGO, claimText),
                       (), ())
};
