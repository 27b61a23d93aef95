/*
 * Runs the popup that shows the lives, the wait for the next one and the price of a refill.
 * Opening requests the offer banners and then lays out the popup; after that, signals for the
 * timer, the team's free lives and the gold keep it current. The periodic update also closes the
 * popup once lives are unlimited or full. A refill click checks the gold, closes the popup and
 * hands the refill to the listeners of NoMoreLivesRefillSignal, together with a flag that tells
 * whether a level should start.
 */
#include "analytics/TallymetricEventHelper.h"
#include "app/game/GameManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "events/framework/ClockIconAnimator.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "social/teams/TeamManager.h"
#include "store/offers/OfferBanners.h"
#include "store/purchases/StoreForGold.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/UIWindow.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/PriceLook.h"

namespace {

// Shows the lives and the time to the next one, and sells a refill for gold.
class NoMoreLivesPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Engine::LocalisedText noLivesTitle, someLivesTitle;
  Ref<Object> worriedCharacter;  // when there is no life left
  Ref<Object> extraContentRT, freeLivesContainerGo;
  Ref<Engine::Label> healthAmount, healthRemainingTime, refillGoldAmount, goldText, freeLivesCountText;
  Ref<GenericButton> refillButton, goldButton, freeLivesButton;
  Ref<ClockIconAnimator> clockIconAnimator;
  // Two sets of layout values: ArrangeForDisplay takes the second set when the team has free lives
  // to offer, and the first otherwise.
  float defaultYPos = 0, defaultHeight = 0, defaultExtraContentYPos = 0;
  float withFreeLivesYPos = 0, withFreeLivesHeight = 0, withFreeLivesExtraContentYPos = 0;
  Ref<Object> offerBannersParentTransform;
  Vec2 offerBannersAnchoredPosition;

  void On_BackgroundClickClose() override { Close(ClickButtonNames::ExitButtonBackground); }

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &NoMoreLivesPopup::OnClickedCloseButton);
    refillButton->Clicked.Add(this, &NoMoreLivesPopup::OnRefillButtonClicked);
    goldButton->Clicked.Add(this, [] { OpenStoreForGold(GameScreenNames::NoMoreLivesGold); });
    freeLivesButton->Clicked.Add(this, &OnFreeLivesButtonClicked);
    // The flag keeps its value until the signal is sent again; neither opening nor closing the
    // popup resets it.
    Signals::Get<SetNoMoreLivesPopupRefillAction>().AddListener(
        this, [this](bool startsLevel) { _isRefillToStartGameplay = startsLevel; });
    Signals::Get<PlayerGoldChanged>().AddListener(this, &NoMoreLivesPopup::OnPlayerGoldChanged);
    // The listener stays registered while the popup is hidden. Without the visibility check, a
    // timer tick could run the closing branches of a popup that is not open.
    Signals::Get<PlayerHealthChangedByTimer>().AddListener(this, [this] {
      if (IsVisible()) AdjustHealthRemainingTimeFormat(PlayerHealthManager::RemainingTime());
    });
    Signals::Get<TeamFreeLiveDataUpdated>().AddListener(this, [this] {
      if (IsVisible()) ArrangeForDisplay();
    });
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", false);
    Signals::Get<RequestIndependentUIShow>().Dispatch(
        "OfferBanners", std::make_shared<OfferBannersProperties>(
                            Action<>(this, &UIWindow::UI_Close), offerBannersParentTransform,
                            offerBannersAnchoredPosition, OfferPlacementType::NoMoreLivesPopup, -1));
    // This may already close the popup, when lives are unlimited or full. It comes after the
    // banner request, so that the hide request sent on closing follows the show request.
    ArrangeForDisplay();
  }

  void On_UIClose() override { Signals::Get<RequestIndependentUIHide>().Dispatch("OfferBanners"); }

 private:
  static void SendClick(const char* buttonName) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::NoMoreLives, buttonName);
  }

  void Close(const char* buttonName) {
    UI_Close();
    SendClick(buttonName);
  }
  void OnClickedCloseButton() { Close(ClickButtonNames::ExitButton); }
  // Also runs while the popup is hidden, which does no harm because it only sets a text.
  void OnPlayerGoldChanged() { goldText->text = Engine::ToText(GlobalSaveData::PlayerGold()); }

  // Redoes the whole layout, because a change in the team's free lives moves and resizes the
  // container and not just the count.
  void ArrangeForDisplay() {
    const int freeLives = TeamManager::GetFreeLivesCount();
    const bool hasFree = freeLives >= 1;
    freeLivesContainerGo->SetActive(hasFree);
    freeLivesCountText->text = Engine::ToText(freeLives);
    basePopupController->UpdateContainerRect(hasFree ? withFreeLivesYPos : defaultYPos,
                                             hasFree ? withFreeLivesHeight : defaultHeight);
    extraContentRT->GetRect().SetAnchoredPosition(
        {0, hasFree ? withFreeLivesExtraContentYPos : defaultExtraContentYPos});
    PriceLook::Show(*refillGoldAmount, PlayerHealthRemoteConfigs::PlayerHealthRefillCost);
    OnPlayerGoldChanged();
    AdjustHealthRemainingTimeFormat(PlayerHealthManager::RemainingTime());
  }

  // Refreshes the lives, the title and the clock, and decides whether the popup still has a
  // purpose. With 90 seconds left it shows that time. With 0 left it closes if the lives have
  // reached the maximum, and otherwise leaves the last time text in place. Unlimited lives are
  // tested first, so they close the popup whatever the timer says.
  void AdjustHealthRemainingTimeFormat(int remainingTime) {
    const int lives = PlayerHealthSaveData::PlayerHealth();
    healthAmount->text = Engine::ToText(lives);
    worriedCharacter->SetActive(lives == 0);
    basePopupController->UpdateTitleText(lives > 0 ? someLivesTitle : noLivesTitle);
    if (PlayerHealthManager::UnlimitedRemainingTime() >= 1) {
      OnClickedCloseButton();
    } else if (remainingTime >= 1) {
      // Reached only while there is time left, so the clock icon is triggered along with each new
      // time text.
      clockIconAnimator->TriggerChange();
      healthRemainingTime->text = Game::Common::ToDisplayTime(remainingTime);
    } else if (remainingTime == 0 && lives >= PlayerHealthRemoteConfigs::GetMaxPlayerHealth()) {
      OnClickedCloseButton();
    }
  }

  void OnRefillButtonClicked() {
    if (!IsVisible()) return;  // the lives may have filled up while the store was open
    // Runs the whole click handler again, so visibility and gold are checked afresh. It does
    // nothing when the refill was meant to start a level and the game can now start without it.
    const Action<> retry(this, [this] {
      // A life may have come while the store was open.
      if (!_isRefillToStartGameplay || !GameManager::Instance()->CanStartGamePlay()) OnRefillButtonClicked();
    });
    // On false the click ends here: the popup stays open and no refill is signalled. The retry
    // above is handed over for later.
    if (!HasGoldOrOpenStore(PlayerHealthRemoteConfigs::PlayerHealthRefillCost, GameScreenNames::NoMoreLivesRefill,
                            retry))
      return;
    // Closed first, so that the full lives do not close it a second time.
    if (_isRefillToStartGameplay)
      UI_Close();
    else
      OnClickedCloseButton();
    // Nothing in this class adds the lives. The listeners do the refill, and the flag tells them
    // whether it was asked for in order to start a level.
    Signals::Get<NoMoreLivesRefillSignal>().Dispatch(_isRefillToStartGameplay);
    SendClick(ClickButtonNames::Refill);
  }

  static void OnFreeLivesButtonClicked() {
    Signals::Get<RequestShowTeamFreeLivesPopup>().Dispatch();
    SendClick(ClickButtonNames::FreeLives);
  }

  // False until SetNoMoreLivesPopupRefillAction says otherwise, so by default a refill does not
  // start a level.
  bool _isRefillToStartGameplay = false;

  BOOST_DESCRIBE_CLASS(NoMoreLivesPopup, (AWindowController<>),
                       (basePopupController, noLivesTitle, someLivesTitle, worriedCharacter, extraContentRT,
                        freeLivesContainerGo, healthAmount, healthRemainingTime, refillGoldAmount, goldText,
                        freeLivesCountText, refillButton, goldButton, freeLivesButton, clockIconAnimator, defaultYPos,
                        defaultHeight, defaultExtraContentYPos, withFreeLivesYPos, withFreeLivesHeight,
                        withFreeLivesExtraContentYPos, offerBannersParentTransform, offerBannersAnchoredPosition),
                       (), ())
};
ENGINE_COMPONENT(NoMoreLivesPopup);

}  // namespace
