#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/Constants.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "store/purchases/StorePopupProps.h"
#include "store/retention/DailyRewardManager.h"
#include "store/retention/DailyRewardWidget.h"
#include "store/shop/StoreArea.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/pager/AMainMenuPanelController.h"

namespace {

void ShowStoreArea(Object& container, bool shouldShowMenuRewards, const Action<>& reasonAction) {
  Signals::Get<RequestIndependentUIShow>().Dispatch(
      StoreArea::Name, std::make_shared<StoreAreaProperties>(shouldShowMenuRewards, reasonAction, container));
}

// The page and the popup share one area, so each hides it only while it holds it.
void HideStoreAreaIn(const Object& container) {
  if (container.ChildCount() > 0) Signals::Get<RequestIndependentUIHide>().Dispatch(StoreArea::Name);
}

// The store page of the main menu, with the daily reward below the list.
class StorePanel : public AMainMenuPanelController {
 public:
  Ref<Object> container;
  Ref<DailyRewardWidget> dailyRewardWidget;

 protected:
  void OnChangeCanvasStateChanged(bool isOn) override {
    if (!isOn) return HideStoreAreaIn(*container);
    DailyRewardManager::CatchUpWithClock();
    dailyRewardWidget->Show();
    const bool hasGift = dailyRewardWidget->GetObject().IsSetActive();
    container->GetRect().SetBottom(hasGift ? dailyRewardWidget->WidgetRect().Height() : 0);
    // Every move of the pager switches this page on, also the one that starts while the popup is still closing.
    const UIScreen* popup = UIFrameHelper::UIFrame->FindScreen("StorePopup");
    if (!popup || !popup->GetObject().IsActive()) ShowStoreArea(*container, true, {});
  }

  void OnMainMenuSelectedIndexChanged(bool withNavigationButton) override {
    SendSelectionEvent(ClickButtonNames::Market, withNavigationButton);
    // After a swipe the card is in view already, and would jump away.
    if (withNavigationButton && IsCurrentlySelectedMenuIndex())
      dailyRewardWidget->Animate(Game::Common::Constants::NavigationMenuTransitionDuration);
  }

 private:
  BOOST_DESCRIBE_CLASS(StorePanel, (AMainMenuPanelController), (container, dailyRewardWidget), (), ())
};
ENGINE_COMPONENT(StorePanel);

// The store as a window, for screens at which the player needs gold.
class StorePopup : public AWindowController<StorePopupProps> {
 public:
  Ref<Object> container, normalTopGo, endlessTopGo;
  Ref<GenericButton> closeButton, closeButtonEndless;

 protected:
  void AddListeners() override {
    closeButton->Clicked.Add(this, &StorePopup::UI_Close);
    closeButtonEndless->Clicked.Add(this, &StorePopup::UI_Close);
    Signals::Get<ArrangeUITheme>().AddListener(this, &StorePopup::ArrangeColors);
    Signals::Get<RequestStorePopupClose>().AddListener(this, [this] {
      if (IsVisible() && Properties().shouldCloseAfterPurchase) UI_Close();
    });
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    ArrangeColors(EndlessLeagueManager::ShouldDisplayEndlessUI);
    Signals::Get<RequestIndependentUIHide>().Dispatch(StoreArea::Name);  // the page may still hold it
    ShowStoreArea(*container, Properties().shouldShowMenuRewards, Properties().reasonAction);
    TallymetricEventHelper::SendClickEvent(Properties().callerScreen, ClickButtonNames::Market);
  }

  void On_UIClose() override {
    HideStoreAreaIn(*container);
    TallymetricEventHelper::SendClickEvent(GameScreenNames::Store, ClickButtonNames::ExitButton);
  }

 private:
  void ArrangeColors(bool shouldDisplayEndlessUI) {
    for (Object* normal : {normalTopGo.Get(), &closeButton->GetObject()}) normal->SetActive(!shouldDisplayEndlessUI);
    for (Object* endless : {endlessTopGo.Get(), &closeButtonEndless->GetObject()})
      endless->SetActive(shouldDisplayEndlessUI);
  }

  using Base = AWindowController<StorePopupProps>;
  BOOST_DESCRIBE_CLASS(StorePopup, (Base), (container, closeButton, closeButtonEndless, normalTopGo, endlessTopGo), (),
                       ())
};
ENGINE_COMPONENT(StorePopup);

const ScreenRoute StorePopupRoute = ScreenRoute::Open<RequestShowStorePopup>("StorePopup");

}  // namespace
