/*
 * Declares the view of one step in a reward chain, the widgets it drives and the state it keeps
 * between calls. A caller passes in a step and the popup's trigger source through UpdateView, and
 * listens to two events for the start and the end of the bought animation. The step and the source
 * have private members of their own, so click handlers, which take no step, can work from them.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "events/widgets/EventUIUtils.h"
#include "store/offers/chain/ChainRewardsEventData.h"
#include "store/season_pass/UnlockImageAnimator.h"
#include "ui/widgets/controls/GenericButton.h"

// One step in the popup of the chain of rewards.
class ChainRewardsEventStepUIItem : public Component {
 public:
  Ref<Object> buyButtonContainerGo;
  Ref<GenericButton> buyButton;
  Ref<Engine::Label> buyButtonText;
  Ref<Object> checkMarkImageGo;
  Ref<Engine::ParticleGraphic> checkMarkUIParticle;
  Ref<UnlockImageAnimator> unlockImageAnimator;
  Engine::LocalisedText freeLocalizedString, collectPreviousStepWarningLocalizedString;
  Ref<Object> nonChestRewardsContainer;
  std::vector<Ref<BaseRewardAnimationUIItem>> baseRewardAnimationUIItems;
  Ref<Object> chestRewardsContainer;  // for more rewards than there are items
  Ref<GenericButton> chestButton, chestInfoButton;
  Ref<Object> earnAnimRewardsContainer;
  Ref<BaseRewardAnimationUIItem> baseRewardAnimationUIItemTemplate;
  // The vertical layout changes colours from step to step.
  Ref<Engine::Image> bgImage, buyButtonOuterImage;
  // One sprite for each of three colours. The set for the button's outer image has the same three,
  // so a colour has to be changed in both to keep background and button matched.
  Engine::Sprite bgImageOrangeSprite, bgImageRedSprite, bgImageGreenSprite;
  Engine::Sprite buyButtonOuterImageOrangeSprite, buyButtonOuterImageRedSprite, buyButtonOuterImageGreenSprite;
  Ref<Engine::Image> japaneseFxImage;
  Ref<Object> shineFx;

  Event<> OnBoughtAnimationStarted;
  // Hands over the item itself, so one listener can serve several steps and still know which has
  // finished. The start event carries no such argument.
  Event<ChainRewardsEventStepUIItem&> OnBoughtAnimationCompleted;

  void OnCreated() override;
  void UpdateView(const ChainRewardsEventStepData& step, const std::string& popupTriggerSource);
  void ChangeInteractability(bool isInteractable);
  void PlayActiveItemFx();
  void StopActiveItemFx();
  void PlayUnlockAnimation();

 private:
  bool IsLocked() const;  // an earlier step is not collected
  void ShowRewards();
  void OnBuyButtonClicked();
  void OnChainRewardsEventStepBuyStarted(bool fireCollectedEvent);
  void PlayCollected();
  void ShowTooltip(GenericButton& button);

  // Held by value, so a later change to the caller's data does not reach this item by itself.
  ChainRewardsEventStepData _chainRewardsEventStepData;
  std::string _popupTriggerSource;
  RewardAnimationItems _baseRewardAnimationUIItemsForAnimation;
  Engine::Tween _japaneseFxTween;

  // A new widget field has to be named here as well as declared, or code that walks the described
  // members will not find it. The events and the private state are left out of the list.
  BOOST_DESCRIBE_CLASS(ChainRewardsEventStepUIItem, (Component),
                       (buyButtonContainerGo, buyButton, buyButtonText, checkMarkImageGo, checkMarkUIParticle,
                        unlockImageAnimator, freeLocalizedString, collectPreviousStepWarningLocalizedString,
                        nonChestRewardsContainer, baseRewardAnimationUIItems, chestRewardsContainer, chestButton,
                        chestInfoButton, earnAnimRewardsContainer, baseRewardAnimationUIItemTemplate, bgImage,
                        buyButtonOuterImage, bgImageOrangeSprite, bgImageRedSprite, bgImageGreenSprite,
                        buyButtonOuterImageOrangeSprite, buyButtonOuterImageRedSprite, buyButtonOuterImageGreenSprite,
                        japaneseFxImage, shineFx),
                       (), ())
};
