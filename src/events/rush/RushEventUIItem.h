#pragma once
#include <optional>

#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "foundation/economy/EventTypeAmount.h"
#include "store/season_pass/PremiumName.h"
#include "ui/widgets/controls/GenericButton.h"

// One participant's row in the rush popup.
class RushEventUIItem : public Component {
 public:
  Ref<Object> myPlayerBackgroundGo;
  Ref<Engine::Label> rankText, playerNameText, playerScoreText, rewardAmountText;
  Ref<Object> nameShineGo;  // the shine over a premium name
  Ref<Engine::Image> rankBackground, rewardImage;
  Ref<GenericButton> rewardButton;

  Event<GenericButton&> RewardButtonClicked;  // only in the first place

  void UpdateView(int rank, const std::string& name, int score, bool isMyPlayer,
                  const std::optional<Game::MenuRewards::EventTypeAmount>& reward);
  void ShowRankBadge(const Engine::Sprite& badge);  // in place of the number

  void OnCreated() override;

 private:
  int _rank = -1;
  PlayerNameStyle _nameStyle;

  BOOST_DESCRIBE_CLASS(RushEventUIItem, (Component),
                       (myPlayerBackgroundGo, rankText, playerNameText, nameShineGo, playerScoreText, rewardAmountText,
                        rankBackground, rewardImage, rewardButton),
                       (), ())
};
