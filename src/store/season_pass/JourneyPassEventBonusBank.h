/*
 * Declares the component that draws the bonus bank: a fill bar with its text, the gold reward, a
 * claim button and an explanation for the states in which the bank is locked. UpdateView is the
 * public way to refresh it, and the private methods serve single parts of the view. It has no
 * field for points of its own, only references to what it draws and the handles of its animations.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/SlicedFilledImage.h"

// The bonus bank at the end of the season's steps. Premium players fill it after the last step, and each full bar pays
// gold.
class JourneyPassEventBonusBank : public Component {
 public:
  Ref<Object> lockImageGo;
  Engine::LocalisedText bonusBankLockedMustCompleteAllText, bonusBankLockedBuyPremiumAndCompleteAllText,
      bonusBankLockedMaxReachedText;
  Ref<Engine::Label> bonusBankExplanationText;
  Ref<Object> atBonusBankExplanationText;  // shown while the bank is filled
  Ref<SlicedFilledImage> progressBarImage;
  Ref<Engine::Label> progressBarText, rewardText;
  Ref<Engine::Image> rewardGoldImage;
  Ref<GenericButton> claimButton;
  Ref<Object> claimButtonContainer;
  Ref<Engine::Image> goldImageForEarnAnimation;
  Ref<Engine::Label> goldAmountTextForEarnAnimation;

  void UpdateView();
  Engine::RectTransform& RectTransform() const { return GetObject().GetRect(); }

  void OnCreated() override;

 private:
  void ShowFill(float fill, const std::string& text);
  void Explain(const Engine::LocalisedText& text);
  void OnClaimButtonClicked();
  void PlayGoldAnimation();

  // Both handles outlive the call that starts an animation, so a later call can still reach it.
  // They are running state and stay out of the described members below.
  Engine::Tween _fillTween;
  Engine::Sequence _goldSequence;

  BOOST_DESCRIBE_CLASS(JourneyPassEventBonusBank, (Component),
                       (lockImageGo, bonusBankLockedMustCompleteAllText, bonusBankLockedBuyPremiumAndCompleteAllText,
                        bonusBankLockedMaxReachedText, bonusBankExplanationText, atBonusBankExplanationText,
                        progressBarImage, progressBarText, rewardText, rewardGoldImage, claimButton,
                        claimButtonContainer, goldImageForEarnAnimation, goldAmountTextForEarnAnimation),
                       (), ())
};
