// The small popups around the season pass: the announcement of a season, the payout of an old one, the sale of the
// premium and the presentation of what it gives.
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "guidance/audio/AudioManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "store/purchases/StoreRewards.h"
#include "store/purchases/StoreUtils.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "store/season_pass/JourneyPassPopupProperties.h"
#include "store/season_pass/PremiumLook.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

using SeasonTitles = std::vector<Ref<Engine::Label>>;

JourneyPassEventManager& SeasonManager() { return *JourneyPassEventManager::Instance(); }

void ShowSeasonName(const SeasonTitles& titles, const std::string& name) {
  for (const Ref<Engine::Label>& title : titles) title->text = name;
}

// The default name is looked up at each call and belongs to the current season. The payout popup
// passes the name of the previous season instead.
std::string WithSeasonName(const Engine::LocalisedText& text,
                           const std::string& name = JourneyPassEventManager::GetJourneyPassEventName()) {
  return Engine::Replace(text.Text(), "{[JourneyPassEventName]}", name);
}

// Without season data the timer is left as it is.
void CountDownToSeasonEnd(TimerWidget& timer) {
  if (const auto& season = JourneyPassEventSaveData::JourneyPassEventData)
    timer.SetWaitUntil(season->journeyPassEventFinishTime);
}

// Announces a season.
class JourneyPassEventStartPopup : public AWindowController<> {
 public:
  // Supplies the decline button, which ends in the same Decline as a tap on the background.
  Ref<BasePopupController> basePopupController;
  Ref<GenericButton> continueButton;
  Ref<TimerWidget> timerWidget;
  SeasonTitles titleTexts;
  Ref<Engine::Label> explanationText;
  // Holds the placeholder {[JourneyPassEventName]}, which is replaced on each opening.
  Engine::LocalisedText explanationLocalizedString;
  Ref<Engine::Image> iconImage;

  void On_BackgroundClickClose() override { Decline(); }

 protected:
  void AddListeners() override {
    continueButton->Clicked.Add(this, &JourneyPassEventStartPopup::Continue);
    basePopupController->DeclineButtonClicked.Add(this, &JourneyPassEventStartPopup::Decline);
  }

  // Texts, picture and timer are set on each opening, so the popup follows a change of season
  // between two openings.
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    CountDownToSeasonEnd(*timerWidget);
    ShowSeasonName(titleTexts, JourneyPassEventManager::GetJourneyPassEventName());
    explanationText->text = WithSeasonName(explanationLocalizedString);
    // The icon takes the header picture of the theme, not its event icon.
    iconImage->sprite = SeasonManager().GetCurrentJourneyPassEventMetaInformation().headerSprite;
  }

 private:
  // The popup closes before the season is shown, so the two are not requested on top of each
  // other. Joining is reported only here, never on a decline.
  void Continue() {
    UI_Close();
    SeasonManager().SendJoinedData();
    SeasonManager().ShowSeason();
  }

  // Tells the manager that the popup was dismissed, so that it can react although the season is
  // not opened.
  void Decline() {
    UI_Close();
    SeasonManager().OnAutoUIDismissed();
  }

  BOOST_DESCRIBE_CLASS(JourneyPassEventStartPopup, (AWindowController<>),
                       (basePopupController, continueButton, timerWidget, titleTexts, explanationText,
                        explanationLocalizedString, iconImage),
                       (), ())
};
ENGINE_COMPONENT(JourneyPassEventStartPopup);

// Pays out what was not collected in a season that has ended.
class JourneyPassEventCollectPreviousRewardsPopup : public AWindowController<> {
 public:
  SeasonTitles titleTexts;
  Ref<GenericButton> collectButton;
  Engine::LocalisedText explanationLocalizedString;
  Ref<Engine::Label> explanationText;
  Ref<Engine::Image> iconImage;

  // The back key pays out just like the button, so leaving this way does not skip the rewards.
  bool OnBackKey() override {
    Collect();
    return true;
  }

 protected:
  void AddListeners() override {
    collectButton->Clicked.Add(this, &JourneyPassEventCollectPreviousRewardsPopup::Collect);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // Name and picture come from the previous season's theme, since the current one may already
    // belong to another season.
    const auto& theme = SeasonManager().GetPreviousJourneyPassEventMetaInformation();
    const std::string name = theme.journeyPassEventName.Text();
    explanationText->text = WithSeasonName(explanationLocalizedString, name);
    ShowSeasonName(titleTexts, name);
    iconImage->sprite = theme.headerSprite;
  }

 private:
  // Closes first and then leaves the payout to the manager. This popup holds no rewards itself.
  void Collect() {
    UI_Close();
    SeasonManager().CollectPreviousUnClaimRewards();
  }

  BOOST_DESCRIBE_CLASS(JourneyPassEventCollectPreviousRewardsPopup, (AWindowController<>),
                       (titleTexts, collectButton, explanationLocalizedString, explanationText, iconImage), (), ())
};
ENGINE_COMPONENT(JourneyPassEventCollectPreviousRewardsPopup);

// Sells the premium.
class JourneyPassEventPremiumActivatePopup : public AWindowController<JourneyPassEventPremiumActivatePopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  SeasonTitles titleTexts;
  Ref<GenericButton> buyButton;
  // The cost label is filled only when the product is known to the device's store. The other three
  // are set on every opening.
  Ref<Engine::Label> costText, activationText, maxHealthText, playerGoldenNameText;
  // The first text needs {[JourneyPassEventName]}, the second {[JourneyPassEventMaxHealth]}.
  Engine::LocalisedText activationLocalizedString, maxHealthLocalizedString;
  Ref<TimerWidget> timerWidget;
  Ref<ProfileFrame> profileFrame;

  // Reported under its own button name, so that a tap beside the popup can be told from the
  // decline button.
  void On_BackgroundClickClose() override {
    AWindowController::On_BackgroundClickClose();
    SendClick(ClickButtonNames::ExitButtonBackground);
  }

 protected:
  void AddListeners() override {
    buyButton->Clicked.Add(this, &JourneyPassEventPremiumActivatePopup::Buy);
    basePopupController->DeclineButtonClicked.Add(this, &JourneyPassEventPremiumActivatePopup::Decline);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
    // The limit falls back to 8 without season data, the same number the banner and the store item
    // use.
    maxHealthText->text = Engine::Replace(maxHealthLocalizedString.Text(), "{[JourneyPassEventMaxHealth]}",
                                          Engine::ToText(season ? season->MaxHealth() : 8));
    PremiumLook::ShowPlayerName(*playerGoldenNameText);
    PremiumLook::ShowPlayerFrame(*profileFrame);
    activationText->text = WithSeasonName(activationLocalizedString);
    ShowSeasonName(titleTexts, JourneyPassEventManager::GetJourneyPassEventName());
    CountDownToSeasonEnd(*timerWidget);
    Iap::ProductInfo info;
    // An empty product id is never looked up. If the lookup fails, the label keeps the text it
    // had.
    if (const std::string id = SeasonManager().IAPId(); !id.empty() && MarketingSDK::IAP().TryGetProductInfo(id, info))
      costText->text = StoreUtils::GetIAPCostText(StoreUtils::GetMeta(info));
  }

 private:
  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::JourneyPassActivatePopup, button);
  }

  // Only requests the purchase. The popup stays open until OnPurchaseResult receives the outcome,
  // which may take a while because the device's store asks the player.
  void Buy() {
    Signals::Get<RequestedJourneyPassEventPremiumPurchaseStartOperation>().Dispatch(
        {this, &JourneyPassEventPremiumActivatePopup::OnPurchaseResult});
    SendClick(ClickButtonNames::FirstPurchase);
  }

  // Handles both outcomes. The popup closes and onPurchaseComplete gets the result. After a
  // failure onUIClose(false) follows at once; after a success the success popup comes first, then
  // the store is asked to close, and onUIClose(true) comes last.
  void OnPurchaseResult(bool isSuccess) {
    // Both callbacks are copied before UI_Close, so that they do not depend on the properties of a
    // popup that is already closed.
    const auto onPurchaseComplete = Properties().onPurchaseComplete;
    const auto onUIClose = Properties().onUIClose;
    UI_Close();
    // The caller hears of the purchase before the success popup appears. The offer banner relies
    // on this to mark the later presentation and to continue the level.
    onPurchaseComplete(isSuccess);
    if (!isSuccess) return onUIClose(false);
    // The callback holds its own copy of onUIClose, because it runs long after this method has
    // returned.
    StoreRewards::ShowSuccessPopup({this, [onUIClose] {
                                      Signals::Get<RequestStorePopupClose>().Dispatch();
                                      // Comes after the request to close the store, since the
                                      // caller may open the presentation from here.
                                      onUIClose(true);
                                    }});
  }

  void Decline() {
    // Reports that there was no purchase while the properties are still those of the open popup,
    // so no copy is needed.
    Properties().onUIClose(false);
    UI_Close();
    SendClick(ClickButtonNames::ExitButton);
  }

  using Base = AWindowController<JourneyPassEventPremiumActivatePopupProperties>;
  BOOST_DESCRIBE_CLASS(JourneyPassEventPremiumActivatePopup, (Base),
                       (basePopupController, titleTexts, buyButton, costText, activationText, maxHealthText,
                        playerGoldenNameText, activationLocalizedString, maxHealthLocalizedString, timerWidget,
                        profileFrame),
                       (), ())
};
ENGINE_COMPONENT(JourneyPassEventPremiumActivatePopup);

// Presents what the premium gives.
class JourneyPassEventPremiumRewardsPopup : public AWindowController<JourneyPassEventPremiumRewardsPopupProperties> {
 public:
  Ref<GenericButton> claimButton;
  // Needs the placeholder {[JourneyPassEventName]} for the current season's name.
  Engine::LocalisedText explanationLocalizedString;
  Ref<Engine::Label> explanationText;

  // Back claims as well, so the premium rewards are given whether the player uses the key or the
  // button.
  bool OnBackKey() override {
    Claim();
    return true;
  }

 protected:
  void AddListeners() override { claimButton->Clicked.Add(this, &JourneyPassEventPremiumRewardsPopup::Claim); }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // The sound belongs to the opening and plays once for each time the popup is shown.
    AudioManager::Play(Game::Audio::AudioEnum::RewardScreen);
    explanationText->text = WithSeasonName(explanationLocalizedString);
  }

 private:
  void Claim() {
    // Both values are read before the popup closes and are then passed on to the manager.
    const bool continues = Properties().ContinueByShowingJourneyPassEventPopup;
    const Action<> closeAction = Properties().CloseAction;
    UI_Close();
    // The manager gives the rewards. It also receives the wish to open the season pass again and
    // the action to run at the end, so neither is handled here.
    SeasonManager().GivePremiumRewards(continues, closeAction);
  }

  using Base = AWindowController<JourneyPassEventPremiumRewardsPopupProperties>;
  BOOST_DESCRIBE_CLASS(JourneyPassEventPremiumRewardsPopup, (Base),
                       (claimButton, explanationLocalizedString, explanationText), (), ())
};
ENGINE_COMPONENT(JourneyPassEventPremiumRewardsPopup);

// Ties each request signal to the screen of the given name, which matches a component class above.
// The offers dispatch the last two signals together with their properties, so the property types
// must fit those windows.
const ScreenRoute JourneyPassRoutes[] = {
    ScreenRoute::Open<RequestShowJourneyPassEventStartPopup>("JourneyPassEventStartPopup"),
    ScreenRoute::Open<RequestShowJourneyPassEventCollectPreviousRewardsPopup>(
        "JourneyPassEventCollectPreviousRewardsPopup"),
    ScreenRoute::Open<RequestShowJourneyPassEventActivatePremiumPopup>("JourneyPassEventPremiumActivatePopup"),
    ScreenRoute::Open<RequestShowJourneyPassEventPremiumRewardsPopup>("JourneyPassEventPremiumRewardsPopup"),
};

}  // namespace
