/*
 * Offers a player without moves a way to go on: pay with gold, use the free first play, watch an
 * ad or buy an offer. On_UIOPen works out the offer once and stores its moves and free state,
 * which the labels, banners and handlers then share. The gold and ad handlers add the moves
 * themselves, an offer has already done so, and all three end in CloseAfterContinue. Declining
 * walks through the loss warnings first, and OutOfMovePanelClosed goes out when the closing
 * transition has finished.
 */
#include "ui/level/out_of_moves/OutOfMovePanel.h"

#include <string>
#include <utility>

#include "analytics/TallymetricEventHelper.h"
#include "board/connect_items/ConnectItemsGameModeRemoteSettings.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/enums/LevelDifficulty.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/RewardSpriteManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AdManager.h"
#include "store/offers/OfferBanners.h"
#include "store/purchases/StoreForGold.h"
#include "ui/level/hud/LevelSkin.h"
#include "ui/level/out_of_moves/ContinueOffer.h"
#include "ui/widgets/controls/PriceLook.h"

namespace UI::Panels::Board {

ENGINE_COMPONENT(OutOfMovePanel);

namespace {

// Both ids are read at the time of the call: that of the level on the board and the player's own
// level number.
DiffInfo ContinueInfo(DiffReason reason, DiffReasonAction action) {
  return {reason, action, LevelManager::Instance()->CurrentLevel()->id, GlobalSaveData::Level()};
}

}  // namespace

void OutOfMovePanel::AddListeners() {
  continueWithGoldButton->Clicked.Add(this, &OutOfMovePanel::HandleEvent_OnContinueWithGoldButtonClicked);
  continueWithAdButton->Clicked.Add(this, &OutOfMovePanel::HandleEvent_OnContinueWithAdButtonClicked);
  goldButton->Clicked.Add(this, &OutOfMovePanel::OnGoldButtonClicked);
  basePopupController->DeclineButtonClicked.Add(this, &OutOfMovePanel::HandleEvent_OnCloseButtonClicked);
  OutTransitionFinished.Add(this, &OutOfMovePanel::OnTransitionFinished);
  Signals::Get<PlayerGoldChanged>().AddListener(this, &OutOfMovePanel::OnPlayerGoldChanged);
  // The flag outlives the closing of the panel, so a second offer in the same play shows no ad
  // button. Leaving the board clears it for the next level.
  Signals::Get<BoardStateChanged>().AddListener(this, [this](BoardState, BoardState now) {
    if (now == BoardState::NotInBoardPlay) _watchAdForExtraMove = false;
  });
}

void OutOfMovePanel::On_UIOPen() {
  AWindowController::On_UIOPen();
  basePopupController->Show(false, "", false);
  basePopupController->UpdateTitleText(titleLocalizedString);
  basePopupController->HideConfirmButton();
  loseContents->Reset();
  openMissions->Show();
  SetInteractableContinueButtons(true);
  _isClosed = false;
  OnPlayerGoldChanged();
  // The order matters from here on: the contents and the banners read _offeredMoveCount, which
  // this call sets, and the banners also need the free state from ArrangeFreeContinue.
  UpdateOfferedMoveCount();
  ArrangeExtraMoveContents();
  CheckShowRewardedAd();
  ArrangeButtonDifficultyOutlines();
  AudioManager::FadeOutMusic(0.3f);
  AudioManager::Play(Game::Audio::AudioEnum::Woosh);
  ArrangeFreeContinue();
  ArrangeOfferBanners();
}

void OutOfMovePanel::On_UIClose() {
  // Otherwise the hand could still appear if the panel closes within its 0.5 s delay.
  _handDelay.Kill();
  loseContents->Reset();
}

void OutOfMovePanel::UpdateOfferedMoveCount() {
  // Each opening counts as one more fail, and a continue sets the counter back to 0. It must rise
  // before MoveCount reads it: where the bonus starts at 3, the third opening in a row already has
  // it.
  ++Level::ConsecutiveLevelFailBonusMoveCounter;
  _offeredMoveCount = ContinueOffer::MoveCount();
  // The moves cost far more than a puzzle pays, and it can be played again for nothing.
  infoText->text =
      CurrentDifficulty() == LevelDifficulty::CI
          ? Engine::Replace(continuePuzzleDescription.Text(), "{[PuzzleGold]}",
                            Engine::ToText(ConnectItemsGameModeRemoteSettings::ConnectLevelGoldReward))
          : Engine::Replace(continueDescription.Text(), "{[ContinueMoveCount]}", Engine::ToText(_offeredMoveCount));
}

void OutOfMovePanel::ArrangeExtraMoveContents() {
  // The number of extra items picks the layout: none uses the single one, one the double and two
  // the triple. The amounts are written to all three, as the hidden ones do no harm.
  const ContinueOffer::Specials specials = ContinueOffer::GetCurrentExtraMoveAdditionalRewards();
  extraMoveContent->SetActive(true);
  extraMoveContentSingle->SetActive(specials.empty());
  extraMoveContentDouble->SetActive(specials.size() == 1);
  extraMoveContentTriple->SetActive(specials.size() == 2);
  extraMoveAmountText->text = extraMoveAmountTextDouble->text = extraMoveAmountTextTriple->text =
      Format("+{}", _offeredMoveCount);
  countWithAdMoveCountText->text = Format("+{}", RemoteConfigs::RewardedMoveADMoveCount);
  // front() and back() need an entry. With one item both give the same sprite, and the triple
  // layout that would repeat it is hidden.
  if (specials.empty()) return;
  extraMoveAdditionalItemImageForDouble->sprite = extraMoveAdditionalItemImageForTripleFirst->sprite =
      RewardSpriteManager::GetRewardSprite(specials.front());
  extraMoveAdditionalItemImageForTripleSecond->sprite = RewardSpriteManager::GetRewardSprite(specials.back());
}

void OutOfMovePanel::CheckShowRewardedAd() {
  const bool offersAd = ContinueOffer::HasAdLeft() && !_watchAdForExtraMove;
  continueWithAdButtonContainer->SetActive(offersAd);
  if (offersAd)
    basePopupController->ArrangeContainerLengthForDoubleButton(
        doubleContinueButtonBasePopupControllerContainerSizeDeltaYAdditionAmount);
  else
    basePopupController->ArrangeContainerLengthForSingleButton();
}

void OutOfMovePanel::ArrangeButtonDifficultyOutlines() {
  // These two difficulties keep the outlines they have.
  if (CurrentDifficulty() == LevelDifficulty::B || CurrentDifficulty() == LevelDifficulty::CI) return;
  const BasePopupController& frame = *basePopupController;
  continueWithGoldButtonOuterImage->sprite = continueWithAdButtonOuterImage->sprite =
      ForSkin(CurrentSkin(), frame.normalLevelConfirmButtonOutSprite, frame.hardLevelConfirmButtonOutSprite,
              frame.veryHardLevelConfirmButtonOutSprite);
}

bool OutOfMovePanel::IsFreeContinueForced() const {
  return _isFreePlayOnActive && RemoteConfigs::FreeFirstPlayOnForceTutorial;
}

void OutOfMovePanel::ArrangeFreeContinue() {
  // The state is kept for the whole opening. The gold handler marks the free play as used and
  // still has to treat the running continue as free, which a fresh call to IsFree would deny.
  _isFreePlayOnActive = ContinueOffer::IsFree();
  PriceLook::Show(*continueButtonGoldAmountText, _isFreePlayOnActive ? 0 : ContinueOffer::Cost());
  continueWithGoldButtonDefaultInnerContainer->SetActive(!_isFreePlayOnActive);
  continueWithGoldButtonFreePlayContainer->SetActive(_isFreePlayOnActive);
  continueWithGoldButtonFreePlayContainerHandTutorial->SetActive(false);
  // Hiding the button is not enough, since the back key reaches the same handler; the handlers
  // test the condition again.
  basePopupController->ChangeCloseButtonActiveState(!IsFreeContinueForced());
  if (IsFreeContinueForced())
    _handDelay = Engine::Tweens::Call(0.5f, this,
                                      [this] { continueWithGoldButtonFreePlayContainerHandTutorial->SetActive(true); });
}

void OutOfMovePanel::ArrangeOfferBanners() {
  // The free continue stands alone, so banners from an earlier opening are hidden as well.
  if (_isFreePlayOnActive) return Signals::Get<RequestIndependentUIHide>().Dispatch("OfferBanners");
  Signals::Get<RequestIndependentUIShow>().Dispatch(
      "OfferBanners", std::make_shared<OfferBannersProperties>(
                          Action<>(this, &OutOfMovePanel::OnOfferPurchaseCompleted), offerBannersParentTransform,
                          offerBannersAnchoredPosition, OfferPlacementType::OutOfMovePopup, _offeredMoveCount));
}

void OutOfMovePanel::SetInteractableContinueButtons(bool interactable) {
  continueWithGoldButton->interactable = continueWithAdButton->interactable = interactable;
}

// Shared end of every continue. It leaves _isClosed false, so OnTransitionFinished will not report
// a declined offer, and it locks both buttons against a second tap during the transition.
void OutOfMovePanel::CloseAfterContinue() {
  Level::ConsecutiveLevelFailBonusMoveCounter = 0;
  SetInteractableContinueButtons(false);
  UI_Close();
}

void OutOfMovePanel::HandleEvent_OnContinueWithGoldButtonClicked() {
  if (!IsVisible()) return;  // the store's retry may come after something else has ended the offer
  // The price is taken before CountPaidContinue raises the counter; afterwards Cost would give the
  // price of the following continue.
  const int cost = ContinueOffer::Cost();
  const Action<> retry(this, &OutOfMovePanel::HandleEvent_OnContinueWithGoldButtonClicked);
  // With too little gold this tap ends here. The store gets the handler itself as its retry, so
  // the price and all checks are run anew.
  if (!_isFreePlayOnActive && !HasGoldOrOpenStore(cost, GameScreenNames::OutOfMoveContinue, retry)) return;
  if (_isFreePlayOnActive) {
    GlobalSaveData::_freeFirstPlayUsed = true;
    SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  }
  // The moves and the gold are reported with different reasons.
  const DiffReason reason = _isFreePlayOnActive ? DiffReason::first_free_play_on : DiffReason::level_end;
  // This also has to come before CountPaidContinue, or the extra items would be those of the next
  // entry. The moves were stored at opening and match what the panel shows.
  BoardManager::Instance()->ContinueWithExtraMove(_offeredMoveCount,
                                                  ContinueOffer::GetCurrentExtraMoveAdditionalRewards(),
                                                  ContinueInfo(reason, DiffReasonAction::purchase_move_count));
  if (!_isFreePlayOnActive) {
    // A free play leaves the counter alone, so the first paid continue still has the first price.
    ContinueOffer::CountPaidContinue();
    Signals::Get<RequestSpendGold>().Dispatch(
        cost, ContinueInfo(DiffReason::out_of_move, DiffReasonAction::purchase_move_count), true);
  }
  CloseAfterContinue();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::OutOfMove, ClickButtonNames::PlayOn);
}

void OutOfMovePanel::HandleEvent_OnContinueWithAdButtonClicked() {
  MarketingSDK::Ads().ShowRewarded({this, &OutOfMovePanel::OnAdFinished}, "add_move_count", GameScreenNames::OutOfMove);
}

void OutOfMovePanel::OnAdFinished(bool isWatched) {
  // The answer comes some time after the tap. An ad broken off earns nothing, and a panel that has
  // gone must not add moves to a board that has moved on.
  if (!isWatched || !IsVisible()) return;
  BoardManager::Instance()->ContinueWithExtraMove(
      RemoteConfigs::RewardedMoveADMoveCount, {},
      ContinueInfo(DiffReason::level_end, DiffReasonAction::add_move_count_ad));
  CloseAfterContinue();
  // Set after closing, for the next opening in this play; CountAdContinue takes the ad from the
  // count that lasts across levels.
  _watchAdForExtraMove = true;
  ContinueOffer::CountAdContinue();
}

// A rescue offer has added its moves already; any other offer leaves the question open.
void OutOfMovePanel::OnOfferPurchaseCompleted() {
  // The remaining moves tell the two kinds of offer apart: after a plain purchase they are still 0
  // and the panel stays.
  if (LevelManager::Instance()->CurrentLevel()->RemainingMoveCount() > 0) CloseAfterContinue();
}

void OutOfMovePanel::HandleEvent_OnCloseButtonClicked() {
  if (IsFreeContinueForced()) return;
  // ShowNext returns true while it has another warning to put in place of the offer, so the panel
  // closes on the tap that finds none left.
  _isClosed = !loseContents->ShowNext(*extraMoveContent);
  // Read before UI_Close, because On_UIClose resets the chain that supplies the name.
  const std::string buttonName = loseContents->ConfirmationClickButtonName();
  if (_isClosed) UI_Close();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::OutOfMove, buttonName);
}

// The template turns this off. Where it is on, just closing would leave the board without moves for good.
void OutOfMovePanel::On_BackgroundClickClose() {
  if (IsFreeContinueForced()) return;
  // Unlike the close button, this skips the warnings, but it sets the same flag so that the
  // decline is still reported.
  _isClosed = true;
  UI_Close();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::OutOfMove, ClickButtonNames::ExitButtonBackground);
}

bool OutOfMovePanel::OnBackKey() {
  // The key works like the close button and may bring up a warning first. It counts as handled
  // even when a forced free play blocks it.
  HandleEvent_OnCloseButtonClicked();
  return true;
}

void OutOfMovePanel::OnTransitionFinished() {
  // The transition also ends after a continue, where the flag is false and nothing is sent.
  // Clearing it here keeps one decline from being reported twice.
  if (!std::exchange(_isClosed, false)) return;
  Signals::Get<RequestIndependentUIHide>().Dispatch("OfferBanners");
  Signals::Get<OutOfMovePanelClosed>().Dispatch();
}

void OutOfMovePanel::OnGoldButtonClicked() {
  // During a free play there is nothing to pay, so the store stays shut.
  if (!_isFreePlayOnActive) OpenStoreForGold(GameScreenNames::OutOfMoveGold);
}

// Also called on opening, so the label is right before the first change of gold is signalled.
void OutOfMovePanel::OnPlayerGoldChanged() { goldAmount->text = Engine::ToText(GlobalSaveData::PlayerGold()); }

}  // namespace UI::Panels::Board
