// The premium of the season pass where other things are sold: among the banners of the level-end screens and in the
// store.
#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/enums/BoardState.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "player/GlobalSaveData.h"
#include "store/offers/OfferBanner.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "store/season_pass/JourneyPassPopupProperties.h"
#include "store/season_pass/PremiumLook.h"
#include "store/shop/AStoreUIItem.h"
#include "ui/level/out_of_moves/ContinueOffer.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/menu/pager/MainMenuScrollController.h"
#include "ui/menu/pager/MainMenuScrollLayer.h"

namespace {

// Hands both callbacks to the sale popup through its properties. After a purchase attempt the
// popup runs onPurchaseComplete first, with either result. onClose follows, and on success it
// waits until the success popup is done.
void OpenPremiumPopup(const Action<bool>& onPurchaseComplete, const Action<bool>& onClose) {
  Signals::Get<RequestShowJourneyPassEventActivatePremiumPopup>().Dispatch(
      std::make_shared<JourneyPassEventPremiumActivatePopupProperties>(onPurchaseComplete, onClose));
}

void PresentPremium() {
  Signals::Get<CloseLevelStartPopup>().Dispatch();  // the gifts would fly behind it
  Signals::Get<RequestShowJourneyPassEventPremiumRewardsPopup>().Dispatch(
      std::make_shared<JourneyPassEventPremiumRewardsPopupProperties>(true));
}

// The presentation follows on the menu, once the level is left.
void PresentPremiumLater() {
  // Besides asking for the later presentation, the flag keeps the banner from presenting the
  // premium itself when its popup closes.
  JourneyPassEventManager::Instance()->IsJourneyPassPurchasedFromOutofMovePanelButAnimationDidntPlayAtMenu = true;
}

// The level may have ended while the device's store was asking.
void ContinueLevelAfterPurchase(int moveCount) {
  // A count below one means that no moves were on offer. The other two tests let the purchase add
  // moves only while the board still waits in the out-of-moves state of a running level.
  if (moveCount < 1 || GameStatus::CurrentGameState != GameState::Gameplay ||
      BoardManager::Instance()->BoardState != BoardState::OutOfMove)
    return;
  BoardManager::Instance()->ContinueWithExtraMove(
      moveCount, {},
      DiffInfo{DiffReason::level_end, DiffReasonAction::purchase_move_count,
               LevelManager::Instance()->CurrentLevel()->id, GlobalSaveData::Level()});
}

// Puts the season's health limit into a text. Without season data the limit falls back to 8, so
// "Up to {[JourneyPassEventMaxHealth]} lives" becomes "Up to 8 lives".
std::string WithMaxHealth(const Engine::LocalisedText& text) {
  const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
  return Engine::Replace(text.Text(), "{[JourneyPassEventMaxHealth]}",
                         Engine::ToText(season ? season->MaxHealth() : 8));
}

// Offers the extra moves together with the premium on the out-of-moves screen, and its lives on the other screens.
class JourneyPassEventActivationOfferBanner : public OfferBanner {
 public:
  // Each of these labels shows the bare count, such as "+5" for five offered moves.
  std::vector<Ref<Engine::Label>> journeyPassAdditionalMoveTexts;
  // The first text carries the placeholder {[MovesCount]}, the second
  // {[JourneyPassEventMaxHealth]}.
  Engine::LocalisedText journeyPassAdditionalMoveExplanationLocalizedString, journeyPassLiveInsteadOfLocalizedString;
  Ref<Engine::Label> journeyPassAdditionalMoveExplanationText, journeyPassMaxHealthText,
      journeyPassLiveInsteadOfExplanationText;
  // Both are visible only on the out-of-moves popup, where moves are part of the offer.
  Ref<Object> moveCountContainerGo, plusVisualGo;
  Ref<ProfileFrame> profileFrame;

  OfferBannersType GetOfferBannersType() const override { return OfferBannersType::JourneyPassOffer; }
  // The placement is ignored, so the same condition holds for every screen that shows the banner.
  bool CanBeShown(::OfferPlacementType) override { return JourneyPassEventManager::CanBeShownAtOutOfMovePanel(); }

  void CheckForDisplay(int offeredMoveCount, ::OfferPlacementType placement) override {
    // Hiding comes first, so that the early return below leaves no banner from an earlier call on
    // the screen.
    GetObject().SetActive(false);
    // Kept for later, because OnPurchaseResult decides by this count whether the level goes on or
    // only the lives are refreshed.
    OfferedMoveCount = offeredMoveCount;
    OfferPlacementType = placement;
    if (!CanBeShown(placement)) return;
    titleText->text = JourneyPassEventManager::GetJourneyPassEventName();
    for (const auto& text : journeyPassAdditionalMoveTexts) text->text = Format("+{0}", offeredMoveCount);
    journeyPassAdditionalMoveExplanationText->text = Engine::Replace(
        journeyPassAdditionalMoveExplanationLocalizedString.Text(), "{[MovesCount]}", Engine::ToText(offeredMoveCount));
    journeyPassMaxHealthText->text = Engine::ToText(JourneyPassEventSaveData::JourneyPassEventData->MaxHealth());
    journeyPassLiveInsteadOfExplanationText->text = WithMaxHealth(journeyPassLiveInsteadOfLocalizedString);
    GetObject().SetActive(true);
    // One of the two explanations is shown at a time: the moves on the out-of-moves popup, the
    // lives everywhere else.
    const bool offersMoves = placement == ::OfferPlacementType::OutOfMovePopup;
    moveCountContainerGo->SetActive(offersMoves);
    plusVisualGo->SetActive(offersMoves);
    journeyPassAdditionalMoveExplanationText->GetObject().SetActive(offersMoves);
    journeyPassLiveInsteadOfExplanationText->GetObject().SetActive(!offersMoves);
  }

  void OnEnabled() override { PremiumLook::ShowPlayerFrame(*profileFrame); }

  // This class does not touch these three itself, and notes that they may stay unbound.
  static constexpr Engine::Note Notes[] = {{"timerWidget", Engine::MayBeUnbound},
                                           {"costText", Engine::MayBeUnbound},
                                           {"descriptionText", Engine::MayBeUnbound}};

 protected:
  void OnActivateButtonClicked() override {
    using Self = JourneyPassEventActivationOfferBanner;
    OpenPremiumPopup({this, &Self::OnPurchaseResult}, {this, &Self::OnPremiumPopupClosed});
  }

 private:
  // Runs as soon as the sale popup has closed, before the success popup, so the level can go on
  // without waiting for the player to confirm.
  void OnPurchaseResult(bool isSuccess) {
    if (!isSuccess) return;
    // This has to happen before OnPremiumPopupClosed, which reads the flag to decide whether to
    // present the premium now.
    if (GameStatus::CurrentGameState != GameState::Menu) PresentPremiumLater();
    // Without offered moves there is no level to continue, and only the health display has to
    // follow the new limit.
    if (OfferedMoveCount < 1) return Signals::Get<UpdateHealthWidget>().Dispatch();
    ContinueLevelAfterPurchase(OfferedMoveCount);
  }

  void OnPremiumPopupClosed(bool isBought) {
    if (!isBought) return;
    OnOfferPurchaseCompleted.Raise();
    const auto& manager = *JourneyPassEventManager::Instance();
    // The state may have changed to the menu since the purchase. If the flag was set in the
    // meantime, the presentation is already due there, and starting it here as well would show it
    // twice.
    if (!manager.IsJourneyPassPurchasedFromOutofMovePanelButAnimationDidntPlayAtMenu &&
        GameStatus::CurrentGameState == GameState::Menu)
      PresentPremium();
  }

  BOOST_DESCRIBE_CLASS(JourneyPassEventActivationOfferBanner, (OfferBanner),
                       (journeyPassAdditionalMoveTexts, journeyPassAdditionalMoveExplanationLocalizedString,
                        journeyPassLiveInsteadOfLocalizedString, journeyPassAdditionalMoveExplanationText,
                        journeyPassMaxHealthText, journeyPassLiveInsteadOfExplanationText, moveCountContainerGo,
                        plusVisualGo, profileFrame),
                       (), ())
};
ENGINE_COMPONENT(JourneyPassEventActivationOfferBanner);

// The premium in the store list, as long as it can be bought.
class JourneyPassEventStoreItem : public AStoreUIItem {
 public:
  Ref<Engine::Label> titleText, maxHealthText, nameText;
  Ref<ProfileFrame> profileFrame;

  int SortNumber() const override { return 0; }
  bool ShouldSaveRewards() const override { return false; }  // the manager grants

  // Also draws the player's frame and name, so they are brought up to date each time the item is
  // found visible. A hidden item skips that work.
  bool IsVisible() const override {
    if (!JourneyPassEventManager::CanBeShownAtOutOfMovePanel()) return false;
    PremiumLook::ShowPlayerFrame(*profileFrame);
    PremiumLook::ShowPlayerName(*nameText);
    return true;
  }

 protected:
  void OnInitialized() override {
    // Removing the listener first keeps a single subscription when the item is initialized more
    // than once.
    Signals::Get<JourneyPassEventDataUpdated>().RemoveListener(this, &JourneyPassEventStoreItem::Redraw);
    Signals::Get<JourneyPassEventDataUpdated>().AddListener(this, &JourneyPassEventStoreItem::Redraw);
    Redraw();
  }

  void OnBuyButtonClicked() override {
    // The purchase callback stays empty: this item acts only when the popup reports its close,
    // after the success popup.
    OpenPremiumPopup({}, {this, &JourneyPassEventStoreItem::OnPremiumPopupClosed});
    TallymetricEventHelper::SendClickEvent(GameScreenNames::Store, ClickButtonNames::JourneyPassActivate);
  }

 private:
  // Runs at initialization and on each change of the season data. Without a season, or without its
  // premium rewards, the item shows the general title and a limit of 8.
  void Redraw() {
    const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
    const bool hasPremiumRewards = season && season->premiumRewards;
    titleText->text = hasPremiumRewards ? JourneyPassEventManager::GetJourneyPassEventName() : "Journey Pass";
    maxHealthText->text = Engine::ToText(hasPremiumRewards ? season->MaxHealth() : 8);
    // New season data can also change whether the premium can be bought, so the visibility is
    // checked again.
    CheckVisibility();
  }

  // On the menu the premium is presented after a change of page. Elsewhere the presentation is put
  // off, and in a running level the moves are granted.
  void OnPremiumPopupClosed(bool isBought) {
    if (!isBought) return;
    if (GameStatus::CurrentGameState == GameState::Menu) {
      Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuScrollLayer::MiddleIndex, false);
      // The input block begins while the callback is being built, not when it fires, so the player
      // cannot interfere during the page transition. It is lifted just before the presentation,
      // which needs input again.
      Engine::Tweens::Call(Game::Common::Constants::NavigationMenuTransitionDuration, this,
                           [block = InputBlock::Begin(MainMenuScrollBlockReasons::ShowingReward_JourneyPassStoreItem)] {
                             block->Set(false);
                             PresentPremium();
                           });
    } else {
      PresentPremiumLater();
      if (GameStatus::CurrentGameState != GameState::Gameplay) return;
      // Does nothing if the store was opened while the board still had moves. The panels are asked
      // to hide in either case.
      ContinueLevelAfterPurchase(ContinueOffer::MoveCount());
      Signals::Get<RequestHideStoreAndOutOfMovePanels>().Dispatch();
    }
  }

  BOOST_DESCRIBE_CLASS(JourneyPassEventStoreItem, (AStoreUIItem), (titleText, maxHealthText, nameText, profileFrame),
                       (), ())
};
ENGINE_COMPONENT(JourneyPassEventStoreItem);

}  // namespace
