#pragma once
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/text/LocalisedText.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "store/season_pass/UnlockImageAnimator.h"
#include "ui/widgets/controls/GenericButton.h"

class ExplanationMiniPopupProperties;
struct JourneyPassEventStepData;

// One step in the season pass: the free rewards on the left, the premium rewards on the right and the number of the
// step between them. Claims go to the manager by a signal.
class JourneyPassEventRewardUIItem : public Component {
 public:
  Ref<Engine::CanvasGroup> canvasGroup;
  Ref<Object> containerGo;

  Ref<GenericButton> freeRewardsButton, freeRewardsClaimButton;
  Ref<Engine::Canvas> freeRewardsButtonCanvas;
  Ref<BaseRewardAnimationUIItem> freeRewardBaseRewardAnimationUIItem;
  Ref<Object> freeRewardsChestImageGo, freeRewardsCollectedTickIconGo;

  Ref<GenericButton> premiumRewardsButton, premiumRewardsClaimButton;
  Ref<BaseRewardAnimationUIItem> premiumRewardBaseRewardAnimationUIItem;
  Ref<Object> premiumRewardsChestImageGo, premiumRewardsCollectedTickIconGo;
  Ref<Object> premiumRewardStep0ContainerGo;  // the first step shows the premium itself
  Ref<UnlockImageAnimator> unlockImageAnimator;
  Ref<Engine::Image> japaneseImage;  // the rays behind a premium reward

  float claimOffset = 90;  // by which a reward moves aside for its claim button

  Ref<BaseRewardAnimationUIItem> earnAnimationItem;  // copied for rewards that rise from the row

  Ref<Object> stageProgressCurrentStageImageGo, stageProgressNextImageGo, stageProgressCompletedGo;
  Ref<Engine::Label> stageProgressCurrentStageText, stageProgressNextStageText;
  Ref<Engine::ParticleGraphic> stageItemParticle;

  Engine::LocalisedText itemExplanationAlreadyCollectedLocalizedString, itemExplanationCollectMoreToUnlock,
      itemExplanationCollectMoreToUnlockAndBuyPremium, itemExplanationBuyPremium;

  Action<> RequestShowActivatePremium, RequestShowActivationButtonAnimation, RequestHideActivationButtonAnimation;

  // The contents are only built once the row can be seen.
  void Initialize(int stepId);
  void UpdateView();
  void Show() { containerGo->SetActive(true); }
  void Hide() { containerGo->SetActive(false); }

  void PrepareBeforeProgressAnimation();  // hides the claim buttons until the scroll reaches the row
  void SetCurrentStage();
  void SetNextStage();
  void SetStageCompleted();
  void PlayStageItemCompletedParticle() { stageItemParticle->Play(); }

  void ResetUnlockAnimation();
  void PlayUnlockAnimation(Object& tempUnlockImageAnimatorParentTransform, const Action<>& onCompleteCallBack);
  void PlayPremiumRewardFx();
  void StopPremiumRewardFx();

  // `distance` is that of the row from the middle of the list.
  void ArrangeCanvasGroupAlpha(float distance, float scrollRectHeight);
  void ChangeCanvasGroupInteractability(bool isInteractable) { canvasGroup->interactable = isInteractable; }
  void ChangeFreeRewardsButtonCanvasOverridingState(bool shouldOverrideSorting) {
    freeRewardsButtonCanvas->SetOverridesSorting(shouldOverrideSorting);
  }
  Engine::RectTransform& RectTransform() const { return GetObject().GetRect(); }
  Object& GetFreeRewardsButtonRectTransform() const { return freeRewardsButton->GetObject(); }

  void OnCreated() override;

 private:
  JourneyPassEventStepData* Step() const;  // null when the season has changed
  void ShowSide(const std::vector<EventTypeAmount>& rewards, BaseRewardAnimationUIItem& visual, Object& chest);
  void MakeRoomForButtons();
  void OnFreeRewardButtonClicked();
  void OnPremiumRewardButtonClicked();
  void OnFreeRewardsClaimButtonClicked();
  void OnPremiumRewardsClaimButtonClicked();
  void PlayItemEarnAnimation(bool isFree, const std::vector<EventTypeAmount>& eventTypeAmounts);
  void ShowRewards(GenericButton& button, const std::vector<EventTypeAmount>& rewards, float pointerOffset,
                   const Action<>& onClose);
  void Explain(const Engine::LocalisedText& text, bool isForFree, const Action<>& onOpen = {},
               const Action<>& onClose = {});

  int _stepId = -1;
  bool _isOutdated = true;
  bool _awaitsScroll = false;  // its claim buttons come when the scroll has reached the row
  RewardAnimationItems _baseRewardAnimationUIItems;
  Engine::Color _japaneseImageColor;
  Engine::Tween _raysFade, _raysTurn;

  BOOST_DESCRIBE_CLASS(JourneyPassEventRewardUIItem, (Component),
                       (canvasGroup, containerGo, freeRewardsButton, freeRewardsClaimButton, freeRewardsButtonCanvas,
                        freeRewardBaseRewardAnimationUIItem, freeRewardsChestImageGo, freeRewardsCollectedTickIconGo,
                        premiumRewardsButton, premiumRewardsClaimButton, premiumRewardBaseRewardAnimationUIItem,
                        premiumRewardsChestImageGo, premiumRewardsCollectedTickIconGo, premiumRewardStep0ContainerGo,
                        unlockImageAnimator, japaneseImage, claimOffset, earnAnimationItem,
                        stageProgressCurrentStageImageGo, stageProgressNextImageGo, stageProgressCompletedGo,
                        stageProgressCurrentStageText, stageProgressNextStageText, stageItemParticle,
                        itemExplanationAlreadyCollectedLocalizedString, itemExplanationCollectMoreToUnlock,
                        itemExplanationCollectMoreToUnlockAndBuyPremium, itemExplanationBuyPremium),
                       (), ())
};
