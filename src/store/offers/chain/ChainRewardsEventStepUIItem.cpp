/*
 * Shows one step of the chain and takes it from the click to the end of its collect animation.
 * UpdateView fills the item, and the popup calls it again whenever the item is reused for another
 * step. A click on a free step dispatches the collected signal at once, while a paid one first
 * asks for the purchase and waits for its result and the success popup. Both then run the same
 * tween sequence, and OnBoughtAnimationStarted and OnBoughtAnimationCompleted tell the popup when
 * to block input and when to move the row.
 */
#include "store/offers/chain/ChainRewardsEventStepUIItem.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "foundation/utils/Texts.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "store/purchases/StoreRewards.h"
#include "store/purchases/StoreUtils.h"

ENGINE_COMPONENT(ChainRewardsEventStepUIItem);

namespace {

constexpr float RewardInterval = 0.5f;  // seconds from one flying reward to the next

void SendStepClick(const char* button) {
  TallymetricEventHelper::SendClickEvent(GameScreenNames::ChainRewardsPopup, button);
}

}  // namespace

void ChainRewardsEventStepUIItem::OnCreated() {
  buyButton->Clicked.Add(this, &ChainRewardsEventStepUIItem::OnBuyButtonClicked);
  // Both buttons open the same tooltip. The pointer is captured by value, as the loop variable is
  // gone by the time of a click.
  for (GenericButton* button : {chestButton.Get(), chestInfoButton.Get()})
    button->Clicked.Add(this, [this, button] { ShowTooltip(*button); });
  shineFx->SetActive(false);
}

// A step is locked while the chain's current step has a smaller id: with current step 4, steps 5
// and 6 are locked and 4 is not. Without a chain or a current step nothing counts as locked.
bool ChainRewardsEventStepUIItem::IsLocked() const {
  const auto& chain = ChainRewardsEventSaveData::chainRewardsEventData;
  const ChainRewardsEventStepData* current = chain ? chain->GetCurrentStepData() : nullptr;
  return current && current->stepId < _chainRewardsEventStepData.stepId;
}

void ChainRewardsEventStepUIItem::UpdateView(const ChainRewardsEventStepData& step,
                                             const std::string& popupTriggerSource) {
  // Has to be set before the calls to IsLocked and ShowRewards below, which read it.
  _chainRewardsEventStepData = step;
  _popupTriggerSource = popupTriggerSource;
  unlockImageAnimator->ResetUnlockAnimation();
  unlockImageAnimator->containerRectTransform->SetActive(IsLocked());
  buyButton->buttonId = Game::Common::Utils::GetButtonIDFromButtonClickType(
      IsLocked() ? ButtonClickType::LockedButtonClick : ButtonClickType::ButtonClick);
  // A reused item comes here with the marks of its last collect animation: itself and its button
  // scaled to 0 and the tick visible. Leftover tweens are killed first, so that they cannot change
  // the scale again.
  Engine::Tweens::Kill(GetObject());
  GetTransform().SetLocalScale(1);
  buyButtonContainerGo->GetTransform().SetLocalScale(1);
  checkMarkImageGo->SetActive(false);
  buyButtonText->text = step.IsFree() ? freeLocalizedString.Text()
                                      : StoreUtils::GetIAPCostText(IAPProductMeta{step.price, step.currencyCode});
  // Also decides whether the chest container is active, which the choice of the treasure colours
  // below depends on.
  ShowRewards();

  const auto& chain = ChainRewardsEventSaveData::chainRewardsEventData;
  if (!chain || chain->chainRewardEventType != ChainRewardEventType::Vertical) return;
  // Green is free, orange is for sale, and red holds the treasure.
  const bool isTreasure = chestRewardsContainer->IsSetActive();
  bgImage->sprite = isTreasure ? bgImageRedSprite : step.IsFree() ? bgImageGreenSprite : bgImageOrangeSprite;
  buyButtonOuterImage->sprite = isTreasure      ? buyButtonOuterImageRedSprite
                                : step.IsFree() ? buyButtonOuterImageGreenSprite
                                                : buyButtonOuterImageOrangeSprite;
}

void ChainRewardsEventStepUIItem::ShowRewards() {
  const auto& rewards = _chainRewardsEventStepData.rewards;
  // Rewards that do not fit the slots are shown as one chest. With 3 slots, 3 rewards get a slot
  // each and 4 become a chest. This also keeps the index into the slots in range, here and in
  // PlayCollected.
  const bool isChest = rewards.size() > baseRewardAnimationUIItems.size();
  nonChestRewardsContainer->SetActive(!isChest);
  chestRewardsContainer->SetActive(isChest);
  for (const auto& item : baseRewardAnimationUIItems) item->GetObject().SetActive(false);
  if (isChest) return;
  for (std::size_t i = 0; i < rewards.size(); ++i) {
    const auto [type, amount] = rewards[i];
    BaseRewardAnimationUIItem& item = *baseRewardAnimationUIItems[i];
    const bool isTimed = Game::Common::IsTimedReward(type);
    // A timed reward is shown as its amount divided by 60, so 1800 appears as 30; others show the
    // plain amount.
    item.Initialize(type, isTimed ? amount / 60 : amount, isTimed);
    item.ArrangeRewardVisualWithoutBannerDisplayForNonTimedReward();
    item.GetTransform().SetLocalScale(1);
    item.GetObject().SetActive(true);
  }
}

void ChainRewardsEventStepUIItem::ChangeInteractability(bool isInteractable) {
  buyButton->interactable = chestButton->interactable = isInteractable;
}

// IsLocked is asked at the time of the click, not taken from the last UpdateView, so the answer
// follows the current save data. A locked step just gives a warning and a shake.
void ChainRewardsEventStepUIItem::OnBuyButtonClicked() {
  if (IsLocked()) {
    ShowInfoDialog(collectPreviousStepWarningLocalizedString);
    unlockImageAnimator->PlayLockedAnimation();
    return AudioManager::Play(Game::Audio::AudioEnum::LockImageShake);
  }
  if (_chainRewardsEventStepData.IsFree()) {
    OnChainRewardsEventStepBuyStarted(true);
    return SendStepClick(ClickButtonNames::ClaimFree);
  }
  // A failed or cancelled purchase changes nothing here, and the step can be tried again. After a
  // success the animation waits for the success popup to call back.
  const auto onResult = [this](bool isSuccess) {
    if (!isSuccess) return;
    OnBoughtAnimationStarted.Raise();  // From here on, a new chain must not take the place of the step.
    StoreRewards::ShowSuccessPopup({this, [this] { OnChainRewardsEventStepBuyStarted(false); }});
  };
  Signals::Get<RequestChainRewardsEventIAPBuyOperation>().Dispatch(_popupTriggerSource, _chainRewardsEventStepData,
                                                                   {this, onResult});
  SendStepClick(ClickButtonNames::FirstPurchase);
}

// The manager has granted a paid step already.
void ChainRewardsEventStepUIItem::OnChainRewardsEventStepBuyStarted(bool fireCollectedEvent) {
  if (fireCollectedEvent) Signals::Get<ChainRewardsEventStepDataCollected>().Dispatch(_chainRewardsEventStepData);
  OnBoughtAnimationStarted.Raise();
  // The button shrinks for 0.2 seconds, then the tick grows for 0.2, and then the rewards fly.
  // Each part starts from the completion of the one before, so killing a tween on the way also
  // stops what follows.
  const auto showTick = [this] {
    checkMarkImageGo->SetActive(true);
    checkMarkImageGo->GetTransform().SetLocalScale(0);
    Engine::Tweens::Scale(checkMarkImageGo, 1, 0.2f).OnComplete(this, &ChainRewardsEventStepUIItem::PlayCollected);
  };
  Engine::Tweens::Scale(buyButtonContainerGo, 0, 0.2f).OnComplete(this, showTick);
}

void ChainRewardsEventStepUIItem::PlayCollected() {
  checkMarkUIParticle->Emit(40);
  const auto& chain = ChainRewardsEventSaveData::chainRewardsEventData;
  const float scale = chain && chain->chainRewardEventType == ChainRewardEventType::Linked ? 0.8333333f : 1;
  const auto& rewards = _chainRewardsEventStepData.rewards;
  const auto positionOf = [](const Object& object) {
    const Vec3 position = object.GetTransform().Position();
    return Vec2(position.x, position.y);
  };
  // A chest sends all its rewards from one point in a single call, which gets the interval;
  // otherwise each reward flies from its own slot and is timed here.
  if (chestRewardsContainer->IsSetActive()) {
    EventUIUtils::PlayItemEarnAnimation(*earnAnimRewardsContainer, positionOf(*earnAnimRewardsContainer),
                                        _baseRewardAnimationUIItemsForAnimation, *baseRewardAnimationUIItemTemplate,
                                        rewards, scale, RewardInterval);
  } else {
    for (std::size_t i = 0; i < rewards.size(); ++i)
      Engine::Tweens::Call(
          static_cast<float>(i) * RewardInterval, this, [this, i, scale, positionOf, reward = rewards[i]] {
            EventUIUtils::PlayItemEarnAnimation(
                *earnAnimRewardsContainer, positionOf(baseRewardAnimationUIItems[i]->GetObject()),
                _baseRewardAnimationUIItemsForAnimation, *baseRewardAnimationUIItemTemplate, reward, scale);
          });
  }
  const auto finish = [this] {
    OnBoughtAnimationCompleted.Raise(*this);
    StopActiveItemFx();
  };
  // The item waits until each reward has had its interval. With 3 rewards the flights start at 0,
  // 0.5 and 1 second, the shrinking starts at 1.5 and the popup hears of the end at 2.
  Engine::Tweens::Scale(GetObject(), 0, 0.5f)
      .SetDelay(static_cast<float>(rewards.size()) * RewardInterval)
      .OnComplete(this, finish);
}

void ChainRewardsEventStepUIItem::PlayActiveItemFx() {
  // Without this, a second call would leave the earlier rotation running with no handle left to
  // stop it. One turn takes 30 seconds.
  _japaneseFxTween.Kill();
  _japaneseFxTween = Engine::Tweens::RotateBy(japaneseFxImage->GetObject(), {0, 0, -360}, 30)
                         .SetEase(Engine::Ease::Linear)
                         .SetLoops(-1, Engine::LoopType::Incremental);
  shineFx->SetActive(true);
}

void ChainRewardsEventStepUIItem::StopActiveItemFx() {
  _japaneseFxTween.Kill();
  shineFx->SetActive(false);
}

void ChainRewardsEventStepUIItem::PlayUnlockAnimation() {
  // UpdateView gave the button the locked id if the step was still waiting for an earlier one. The
  // popup does not call UpdateView for items that move up, so the id is changed here.
  buyButton->buttonId = Game::Common::Utils::GetButtonIDFromButtonClickType(ButtonClickType::ButtonClick);
  Engine::Tweens::Call(0.35f, this, [this] {
    // The lock is handed to the parent of the item's parent before it plays, so the item has to
    // sit at least two levels deep. It is hidden when its animation has ended.
    unlockImageAnimator->ChangeParentTransform(*GetObject().Parent()->Parent());
    const auto hide = [this] { unlockImageAnimator->containerRectTransform->SetActive(false); };
    unlockImageAnimator->PlayUnlockAnimation({this, hide});
  });
}

void ChainRewardsEventStepUIItem::ShowTooltip(GenericButton& button) {
  // The tooltip is placed by the chest button whichever of the two was pressed, slightly to its
  // left; the pressed button is still the one passed on.
  const Vec3 position = chestButton->GetTransform().Position();
  Signals::Get<RequestShowRewardMiniPopup>().Dispatch(std::make_shared<RewardMiniPopupProperties>(
      button, position.x - 0.15f, position.y, _chainRewardsEventStepData.rewards, false, "", 0.8f));
}
