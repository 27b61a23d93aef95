/*
 * Keeps a main menu page's canvas on while the page can be in view, and off otherwise. The pager's
 * signals drive this: the start of a drag or an animated jump turns pages on, and the end of the
 * move leaves just the selected one on. The selected index is stored per page and must be updated
 * before the end of the move is handled. Loading the remote config sets the first state, and a
 * theme signal swaps the two headers.
 */
#include "ui/menu/pager/AMainMenuPanelController.h"

#include "analytics/TallymetricEventHelper.h"
#include "foundation/signals/MainMenuSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/pager/MainMenuScrollLayer.h"

void AMainMenuPanelController::OnCreated() {
  // Anchors, unlike a layout, place the page while it is hidden too, and follow a change of the window's shape.
  constexpr float Share = 1.0f / MainMenuScrollLayer::PageCount;
  // With five pages, Share is 0.2 and the page with index 3 spans 0.6 to 0.8 of the content's
  // width.
  const float left = static_cast<float>(menuIndex) * Share;
  Engine::RectTransform& rect = GetObject().GetRect();
  rect.SetAnchors({left, 0}, {left + Share, 1});
  rect.SetOffsets({}, {});

  APanelController::OnCreated();
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, &AMainMenuPanelController::OnLoadingCompleted});
}

void AMainMenuPanelController::AddListeners() {
  Signals::Get<MainMenuScrollRectDragBegin>().AddListener(this, &AMainMenuPanelController::OnDragBegin);
  Signals::Get<MainMenuDragEnded>().AddListener(this, &AMainMenuPanelController::OnDragEnded);
  Signals::Get<MainMenuSelectedIndexChangedSignal>().AddListener(this,
                                                                 &AMainMenuPanelController::OnSelectedIndexChanged);
  Signals::Get<ArrangeUITheme>().AddListener(this, &AMainMenuPanelController::ArrangeTop);
  // An instant move passes no other page, and has ended before the pages hear the request.
  Signals::Get<NavigationMenuItemClickedSignal>().AddListener(this, [this](int, bool isInstant) {
    // An animated jump from page 0 to page 3 slides across 1 and 2, so each page turns on here,
    // and MainMenuDragEnded later turns off those that aren't selected.
    if (!isInstant) ChangeCanvasEnabledState(true);
  });
}

void AMainMenuPanelController::OnLoadingCompleted() {
  const MainMenuScrollLayer* pager = UIFrameHelper::GetMainMenuScrollLayer();
  // The pager reports -1 until its own handler of the same loading has run. The middle page stands
  // in, and the pager selects that one too, so it doesn't matter which of them is told first.
  const bool hasSelection = pager && pager->SelectedIndex() >= 0;
  _activeMainMenuIndex = hasSelection ? pager->SelectedIndex() : MainMenuScrollLayer::MiddleIndex;
  // With both indices equal, a later signal for this same page doesn't count as a change.
  _previousActiveMainMenuIndex = _activeMainMenuIndex;
  ChangeCanvasEnabledState(IsCurrentlySelectedMenuIndex());
}

void AMainMenuPanelController::ChangeCanvasEnabledState(bool newState) {
  // Repeated requests stop here, so the hook at the end runs only when the canvas really switches.
  if (newState == IsCanvasEnabled()) return;
  canvas->SetOn(newState);
  if (newState) ArrangeTop(EndlessLeagueManager::ShouldDisplayEndlessUI);
  OnChangeCanvasStateChanged(newState);
}

// A drag can bring a neighbour into view: with page 2 active, pages 1, 2 and 3 are turned on.
// Pages farther away are left as they are, because an earlier move may still be showing them.
void AMainMenuPanelController::OnDragBegin() {
  _previousActiveMainMenuIndex = _activeMainMenuIndex;
  _isDragging = true;
  // While the pager still travels, the pages in view need not be the neighbours of the one it travels to.
  if (std::abs(_activeMainMenuIndex - menuIndex) < 2) ChangeCanvasEnabledState(true);
}

// The pager announces a new index before it sends MainMenuDragEnded, so the comparison already
// uses the page it has settled on.
void AMainMenuPanelController::OnDragEnded() {
  _isDragging = false;
  ChangeCanvasEnabledState(IsCurrentlySelectedMenuIndex());
}

// All pages hear this, not just the selected one, so an override of the hook that cares about its
// own page must check for that. The active index is stored first to make that check right inside
// the hook. Going from 2 to 3 runs the hook once; a second 3 does nothing.
void AMainMenuPanelController::OnSelectedIndexChanged(int index, bool withNavigationButton) {
  _activeMainMenuIndex = index;
  if (std::exchange(_previousActiveMainMenuIndex, index) != index) OnMainMenuSelectedIndexChanged(withNavigationButton);
}

void AMainMenuPanelController::ArrangeTop(bool isInLeague) {
  // Only this header is tested, so a page that binds it must bind endlessTopGo as well.
  if (!normalTopGo) return;
  normalTopGo->SetActive(!isInLeague);
  endlessTopGo->SetActive(isInLeague);
}

void AMainMenuPanelController::SendSelectionEvent(const std::string& buttonName, bool withNavigationButton) const {
  if (!IsCurrentlySelectedMenuIndex()) return;
  TallymetricEventHelper::SendClickEvent(GameScreenNames::MenuNavigationBar,
                                         withNavigationButton ? buttonName : buttonName + "_scroll");
}
