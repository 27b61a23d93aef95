#pragma once
#include <vector>

#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/ProfileFrame.h"

// Shows the winners of a climb and the player's share of the pot. Its children pop in one after the other: the third
// starts the count of the share, and the fourth the fanfare.
class SevenStreakSuccessPanel : public Component {
 public:
  Ref<GenericButton> claimButton;
  Ref<Engine::Label> successTotalPrizeAmountText, rewardAmountText, sharingText;
  Engine::LocalisedText sharingTextLocalizedString, soleWinnerLocalizedString;
  Ref<Object> successMyPlayerProfileFrameContainer, successOtherPlayerProfileFrameContainer;
  std::vector<int> hapticAndSoundPointsForPlayerMatching;  // amounts at which the count of the share is felt

  void DisplaySuccessPanel(const std::vector<Ref<ProfileFrame>>& profileFrames);  // borrows the avatars

  void OnDisabled() override;

 private:
  void PlayRewardAmountTextAnimation();
  void ShowRewardAmount(float amount);

  float _shownAmount = 0;

  BOOST_DESCRIBE_CLASS(SevenStreakSuccessPanel, (Component),
                       (claimButton, successTotalPrizeAmountText, rewardAmountText, sharingText,
                        sharingTextLocalizedString, soleWinnerLocalizedString, successMyPlayerProfileFrameContainer,
                        successOtherPlayerProfileFrameContainer, hapticAndSoundPointsForPlayerMatching),
                       (), ())
};
