/*
 * Draws one row of the season pass and answers its taps. The row keeps the id of its step, not the
 * step itself, and looks it up anew in the saved data, so a claim or a change of season shows up
 * at the next use. Initialize marks the row outdated, and ArrangeCanvasGroupAlpha then builds the
 * contents through UpdateView when the row comes into sight. A tap is checked against the row's
 * states in a fixed order and ends in a claim, a popup or a request to the owner. Claims leave as
 * signals, after which the row redraws itself and plays the earn animation.
 */
#include "store/season_pass/JourneyPassEventRewardUIItem.h"

#include <algorithm>
#include <cmath>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasTweens.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "events/widgets/EventUIUtils.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "foundation/utils/Texts.h"
#include "guidance/audio/AudioManager.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "ui/popups/ExplanationMiniPopup.h"

ENGINE_COMPONENT(JourneyPassEventRewardUIItem);

namespace {

// One scale for the reward in the row, the copies that rise from it and the rewards in the mini
// popup, so that they match.
constexpr float RewardScale = 0.8f;

void SendRowClick(const char* button) {
  TallymetricEventHelper::SendClickEvent(GameScreenNames::JourneyPassPopup, button);
}

}  // namespace

void JourneyPassEventRewardUIItem::OnCreated() {
  using Self = JourneyPassEventRewardUIItem;
  freeRewardsButton->Clicked.Add(this, &Self::OnFreeRewardButtonClicked);
  premiumRewardsButton->Clicked.Add(this, &Self::OnPremiumRewardButtonClicked);
  freeRewardsClaimButton->Clicked.Add(this, &Self::OnFreeRewardsClaimButtonClicked);
  premiumRewardsClaimButton->Clicked.Add(this, &Self::OnPremiumRewardsClaimButtonClicked);
  // Taken before a fade has touched the image, because StopPremiumRewardFx goes back to this
  // colour. Initialize calls that method, so it has to come after OnCreated.
  _japaneseImageColor = japaneseImage->color;
}

// Gives null both when no season is loaded and when the lookup finds no such step, so callers
// check before they use it.
JourneyPassEventStepData* JourneyPassEventRewardUIItem::Step() const {
  auto& season = JourneyPassEventSaveData::JourneyPassEventData;
  return season ? season->FindStep(_stepId) : nullptr;
}

// Reuses the row for another step without drawing it. The old contents stay until the row is next
// in sight, and a wait set by PrepareBeforeProgressAnimation is dropped, so that call belongs
// after this one.
void JourneyPassEventRewardUIItem::Initialize(int stepId) {
  _stepId = stepId;
  _isOutdated = true;
  _awaitsScroll = false;
  StopPremiumRewardFx();
}

void JourneyPassEventRewardUIItem::ArrangeCanvasGroupAlpha(float distance, float scrollRectHeight) {
  constexpr float VisibleDistance = 800;
  // A row is out of sight once its middle is half the list plus half its own height away, but
  // never nearer than 800. A list of 1400 and a row of 300 give 700 + 150 = 850; a list of 1000
  // and a row of 200 give 600, so 800 holds.
  const float reach = std::max(VisibleDistance, scrollRectHeight / 2 + RectTransform().Height() / 2);
  canvasGroup->alpha = std::abs(distance) >= reach ? 0.0f : 1.0f;
  // The exchange clears the flag only when the row is in sight, as the alpha test comes first. A
  // hidden row stays outdated and is built later; a visible one is built once per Initialize.
  if (canvasGroup->alpha < 1 || !std::exchange(_isOutdated, false)) return;
  // UpdateView clears the flag and shows the claim buttons again, so the wait is remembered here
  // and put back after the build.
  const bool awaitsScroll = _awaitsScroll;
  UpdateView();
  if (awaitsScroll) PrepareBeforeProgressAnimation();
  PlayPremiumRewardFx();
}

void JourneyPassEventRewardUIItem::ShowSide(const std::vector<EventTypeAmount>& rewards,
                                            BaseRewardAnimationUIItem& visual, Object& chest) {
  // Several rewards show as a chest, a single one as itself, and an empty list hides both.
  chest.SetActive(rewards.size() > 1);
  visual.GetObject().SetActive(rewards.size() == 1);
  if (rewards.size() != 1) return;
  const auto [type, amount] = rewards.front();
  const bool isTimed = Game::Common::IsTimedReward(type);
  // Timed rewards are shown in a unit 60 times larger than the stored one: an amount of 180 is
  // shown as 3.
  visual.Initialize(type, isTimed ? amount / 60 : amount, isTimed);
  visual.GetTransform().SetLocalScale(RewardScale);
  visual.ArrangeRewardVisualWithoutBannerDisplayForNonTimedReward();
}

void JourneyPassEventRewardUIItem::UpdateView() {
  _awaitsScroll = false;
  const JourneyPassEventStepData* step = Step();
  if (!step) return;
  const bool isReached = step->CanCollectFreeRewards(), isOwned = JourneyPassEventManager::HasPremium();
  const bool isFirst = step->stepId == 0;
  ShowSide(step->freeRewards, *freeRewardBaseRewardAnimationUIItem, *freeRewardsChestImageGo);
  freeRewardsCollectedTickIconGo->SetActive(step->freeRewardsAreCollected);
  freeRewardsClaimButton->GetObject().SetActive(isReached && !step->freeRewardsAreCollected);

  ShowSide(step->premiumRewards, *premiumRewardBaseRewardAnimationUIItem, *premiumRewardsChestImageGo);
  premiumRewardStep0ContainerGo->SetActive(isFirst && step->premiumRewards.size() < 2);
  // Has to follow ShowSide, which switches the visual on when there is a single reward. On the
  // first step the container above takes its place, or the chest if there are two or more rewards.
  if (isFirst) premiumRewardBaseRewardAnimationUIItem->GetObject().SetActive(false);
  // Owning the premium counts as having collected the first step, so it gets a tick and no claim
  // button.
  const bool isCollected = step->premiumRewardsAreCollected || (isOwned && isFirst);
  premiumRewardsCollectedTickIconGo->SetActive(isCollected);
  premiumRewardsClaimButton->GetObject().SetActive(isReached && isOwned && !isCollected);
  unlockImageAnimator->ResetUnlockAnimation();
  unlockImageAnimator->containerRectTransform->SetActive(!isCollected && !isOwned);
  // Decides only which click id the button carries. A chest is never locked in this sense, since a
  // tap on it opens the list of its contents.
  const bool isLocked = !isOwned && !isReached && !isCollected && step->premiumRewards.size() < 2;
  premiumRewardsButton->buttonId = Game::Common::Utils::GetButtonIDFromButtonClickType(
      isLocked ? ButtonClickType::LockedButtonClick : ButtonClickType::ButtonClick);
  MakeRoomForButtons();
}

// A reward moves aside for its claim button.
void JourneyPassEventRewardUIItem::MakeRoomForButtons() {
  const auto place = [](const GenericButton& button, std::initializer_list<Object*> contents, float side) {
    for (Object* each : contents) each->GetRect().SetAnchoredX(button.GetObject().IsSetActive() ? side : 0);
  };
  place(*freeRewardsClaimButton, {&freeRewardBaseRewardAnimationUIItem->GetObject(), freeRewardsChestImageGo.Get()},
        -claimOffset);
  place(*premiumRewardsClaimButton,
        {&premiumRewardBaseRewardAnimationUIItem->GetObject(), premiumRewardsChestImageGo.Get(),
         &japaneseImage->GetObject()},
        claimOffset);
}

void JourneyPassEventRewardUIItem::PrepareBeforeProgressAnimation() {
  const JourneyPassEventStepData* step = Step();
  // The free side decides for both: a row whose free rewards are already collected keeps its
  // premium claim button during the scroll.
  if (!step || step->freeRewardsAreCollected || !step->CanCollectFreeRewards()) return;
  _awaitsScroll = true;
  freeRewardsClaimButton->GetObject().SetActive(false);
  premiumRewardsClaimButton->GetObject().SetActive(false);
  MakeRoomForButtons();
}

// Taps.

void JourneyPassEventRewardUIItem::OnFreeRewardButtonClicked() {
  const JourneyPassEventStepData* step = Step();
  if (!step) return;
  if (step->freeRewardsAreCollected) return Explain(itemExplanationAlreadyCollectedLocalizedString, true);
  if (freeRewardsClaimButton->GetObject().IsSetActive()) return OnFreeRewardsClaimButtonClicked();
  if (step->freeRewards.size() > 1) return ShowRewards(*freeRewardsButton, step->freeRewards, -0.15f, {});
  Explain(itemExplanationCollectMoreToUnlock, true);
}

void JourneyPassEventRewardUIItem::OnPremiumRewardButtonClicked() {
  const JourneyPassEventStepData* step = Step();
  if (!step) return;
  const bool isOwned = JourneyPassEventManager::HasPremium();
  // Stays empty for owners, so closing a popup asks for nothing when no pulse was started.
  const Action<> stopPulse = isOwned ? Action<>() : RequestHideActivationButtonAnimation;
  const auto startPulse = [&] {
    if (!isOwned) RequestShowActivationButtonAnimation();
  };
  if (step->premiumRewardsAreCollected) {
    Explain(itemExplanationAlreadyCollectedLocalizedString, false);
  } else if (premiumRewardsClaimButton->GetObject().IsSetActive()) {
    OnPremiumRewardsClaimButtonClicked();
  } else if (step->premiumRewards.size() > 1) {
    startPulse();
    // The pulse lasts as long as the popup, which gets stopPulse as its closing action.
    ShowRewards(*premiumRewardsButton, step->premiumRewards, 0.15f, stopPulse);
  } else if (!step->CanCollectFreeRewards() && !step->freeRewardsAreCollected) {
    if (!isOwned) {
      startPulse();
      const auto shake = [this] {
        unlockImageAnimator->PlayLockedAnimation();
        AudioManager::Play(Game::Audio::AudioEnum::LockImageShake);
      };
      // The lock shakes when the popup opens, not at the tap itself.
      return Explain(itemExplanationCollectMoreToUnlockAndBuyPremium, false, {this, shake}, stopPulse);
    }
    Explain(itemExplanationCollectMoreToUnlock, false);
  } else if (step->stepId == 0) {
    RequestShowActivatePremium();
  } else {
    startPulse();
    Explain(itemExplanationBuyPremium, false, {}, stopPulse);
  }
}

void JourneyPassEventRewardUIItem::OnFreeRewardsClaimButtonClicked() {
  const JourneyPassEventStepData* step = Step();
  if (!step) return;
  // Copied before the signal goes out, so the animation does not depend on what listeners do to
  // the step. The redraw that follows reads the step again and shows the tick if they have marked
  // it collected by then.
  const std::vector<EventTypeAmount> rewards = step->freeRewards;
  Signals::Get<JourneyPassEventFreeRewardsAreCollected>().Dispatch(*step);
  UpdateView();
  PlayItemEarnAnimation(true, rewards);
  SendRowClick(ClickButtonNames::ClaimFree);
}

void JourneyPassEventRewardUIItem::OnPremiumRewardsClaimButtonClicked() {
  const JourneyPassEventStepData* step = Step();
  if (!step) return;
  const std::vector<EventTypeAmount> rewards = step->premiumRewards;
  Signals::Get<JourneyPassEventPremiumRewardsAreCollected>().Dispatch(*step);
  UpdateView();
  PlayItemEarnAnimation(false, rewards);
  SendRowClick(ClickButtonNames::ClaimIAP);
}

void JourneyPassEventRewardUIItem::PlayItemEarnAnimation(bool isFree,
                                                         const std::vector<EventTypeAmount>& eventTypeAmounts) {
  const auto& visual = isFree ? freeRewardBaseRewardAnimationUIItem : premiumRewardBaseRewardAnimationUIItem;
  // The visual gives the starting point even when the chest is shown, since MakeRoomForButtons
  // moves both to the same x.
  const Vec3 position = visual->GetTransform().Position();
  EventUIUtils::PlayItemEarnAnimation(GetObject(), {position.x, position.y}, _baseRewardAnimationUIItems,
                                      *earnAnimationItem, eventTypeAmounts, RewardScale, 0.5f);
}

void JourneyPassEventRewardUIItem::ShowRewards(GenericButton& button, const std::vector<EventTypeAmount>& rewards,
                                               float pointerOffset, const Action<>& onClose) {
  const Vec3 position = button.GetTransform().Position();
  Signals::Get<RequestShowRewardMiniPopup>().Dispatch(std::make_shared<RewardMiniPopupProperties>(
      button, position.x + pointerOffset, position.y, rewards, false, "", RewardScale, Action<>(), onClose));
}

void JourneyPassEventRewardUIItem::Explain(const Engine::LocalisedText& text, bool isForFree, const Action<>& onOpen,
                                           const Action<>& onClose) {
  const auto& manager = JourneyPassEventManager::Instance();
  std::string explanation =
      Engine::Replace(text.Text(), "{[JourneyPassEventName]}", JourneyPassEventManager::GetJourneyPassEventName());
  explanation = Engine::Replace(explanation, "{[JourneyPassEventItemName]}",
                                manager->GetCurrentJourneyPassEventMetaInformation().eventItemName.Text());
  const Ref<GenericButton>& button = isForFree ? freeRewardsButton : premiumRewardsButton;
  // The popup sits above the button and towards the middle of the row. For a premium button at (2,
  // 1) that is (0.8, 2.4).
  const Vec3 position = button->GetTransform().Position() + Vec3(isForFree ? 1.2f : -1.2f, 1.4f, 0);
  Signals::Get<RequestShowExplanationMiniPopup>().Dispatch(std::make_shared<ExplanationMiniPopupProperties>(
      button, explanation, onOpen, onClose, !isForFree, isForFree ? -1 : 1, false, position, false, false));
}

// The premium opens.

void JourneyPassEventRewardUIItem::ResetUnlockAnimation() {
  premiumRewardsCollectedTickIconGo->SetActive(false);
  premiumRewardsClaimButton->GetObject().SetActive(false);
  unlockImageAnimator->ResetUnlockAnimation();
}

void JourneyPassEventRewardUIItem::PlayUnlockAnimation(Object& tempUnlockImageAnimatorParentTransform,
                                                       const Action<>& onCompleteCallBack) {
  // Takes the premium as owned without asking, so PlayUnlockAnimation is meant for after the
  // purchase. The callback runs even when the step is gone, so the caller is not left waiting.
  const auto complete = [this, onCompleteCallBack] {
    if (const JourneyPassEventStepData* step = Step()) {
      const bool isCollected = step->stepId == 0 || step->premiumRewardsAreCollected;
      premiumRewardsCollectedTickIconGo->SetActive(isCollected);
      premiumRewardsClaimButton->GetObject().SetActive(!isCollected && step->CanCollectFreeRewards());
      MakeRoomForButtons();
    }
    onCompleteCallBack();
  };
  if (!GetObject().IsActive()) return complete();
  // A row out of sight plays nothing: its lock is just hidden, and completion is put off by 2
  // instead of coming at once.
  if (canvasGroup->alpha < 0.99f) {
    unlockImageAnimator->containerRectTransform->SetActive(false);
    Engine::Tweens::Call(2, this, complete);
    return;
  }
  // The parent is held by a Ref because the lambda runs after this method has returned. The lock
  // is moved under it before the animation starts.
  Engine::Tweens::Call(0.05f, this, [this, parent = Ref<Object>(tempUnlockImageAnimatorParentTransform), complete] {
    unlockImageAnimator->ChangeParentTransform(*parent);
    unlockImageAnimator->PlayUnlockAnimation({this, complete});
  });
}

// The marker on the rope.

void JourneyPassEventRewardUIItem::SetCurrentStage() {
  stageProgressCurrentStageImageGo->SetActive(true);
  stageProgressNextImageGo->SetActive(false);
  stageProgressCompletedGo->SetActive(false);
  stageProgressCurrentStageText->text = Engine::ToText(_stepId);
}

void JourneyPassEventRewardUIItem::SetNextStage() {
  stageProgressCurrentStageImageGo->SetActive(false);
  stageProgressNextImageGo->SetActive(true);
  stageProgressCompletedGo->SetActive(false);
  stageProgressNextStageText->text = Engine::ToText(_stepId);
}

void JourneyPassEventRewardUIItem::SetStageCompleted() {
  stageProgressCurrentStageImageGo->SetActive(false);
  stageProgressNextImageGo->SetActive(false);
  stageProgressCompletedGo->SetActive(true);
}

// The rays behind the premium reward.

void JourneyPassEventRewardUIItem::PlayPremiumRewardFx() {
  // Without this a second call would leave the earlier endless tweens running and start the fade
  // from a half-faded colour.
  StopPremiumRewardFx();
  _raysFade = Engine::Tweens::Fade(*japaneseImage, 0.25f, 2).SetLoops(-1, Engine::LoopType::Yoyo);
  // Each loop adds another -25 degrees to the last, so the rays pass -25, -50, -75 and so on. The
  // linear ease keeps the speed even where one loop meets the next.
  _raysTurn = Engine::Tweens::RotateLocal(japaneseImage->GetObject(), {0, 0, -25}, 2)
                  .SetEase(Engine::Ease::Linear)
                  .SetLoops(-1, Engine::LoopType::Incremental);
}

// Restores the colour but not the angle, so the next turn goes on from where the rays stopped.
void JourneyPassEventRewardUIItem::StopPremiumRewardFx() {
  _raysFade.Kill();
  _raysTurn.Kill();
  japaneseImage->color = _japaneseImageColor;
}
