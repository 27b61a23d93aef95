/*
 * Decides which main menu page to settle on, announces it and moves the content there. The end of
 * a drag and a navigation request both store a position and a velocity and then take the same
 * path, which picks the page from those two values. The move is instant or a tween, and both
 * finish with MainMenuDragEnded. Positions run from 0 for the first page to 1 for the last.
 */
#include "ui/menu/pager/MainMenuScrollLayer.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/enums/GameState.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/pager/MainMenuScrollController.h"

ENGINE_COMPONENT(MainMenuScrollLayer);

namespace {
// On a canvas 1000 wide, a release at a speed of 660 or more turns the page.
constexpr float FlingCanvasWidthsPerSecond = 0.66f;
}

void MainMenuScrollLayer::OnCreated() {
  Signals::Get<MainMenuScrollRectDragBegin>().AddListener(this, &MainMenuScrollLayer::OnDragBegin);
  Signals::Get<MainMenuScrollRectDragEnded>().AddListener(this, &MainMenuScrollLayer::OnDragEnded);
  Signals::Get<MainMenuScrollRectScrollValueChanged>().AddListener(this, &MainMenuScrollLayer::OnScrollValueChanged);
  Signals::Get<NavigationMenuItemClickedSignal>().AddListener(this, &MainMenuScrollLayer::OnNavigationRequested);
  // Leaving the menu blocks swiping under the same name that clears all reasons on entering it. A
  // change between two other states repeats that block, which the controller accepts without a
  // warning.
  Signals::Get<GameStateChanged>().AddListener(this, [](GameState, GameState now) {
    Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(MainMenuScrollBlockReasons::RemoveAllReasons,
                                                                  now == GameState::Menu);
  });
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, &MainMenuScrollLayer::OnLoadingCompleted});
}

// The template gives the content its width and starts it on the middle page; each page anchors itself in it.
void MainMenuScrollLayer::OnLoadingCompleted() {
  _selectedIndex = MiddleIndex;
  _scrollLastXValue = PositionOf(MiddleIndex);
}

// Both the view's own motion and the snap can move the content, so a new move has to stop the two
// of them.
void MainMenuScrollLayer::StopMotion() {
  menuScrollRect->ScrollRect().Stop();
  _snap.Kill();
}

void MainMenuScrollLayer::OnDragBegin() {
  StopMotion();
  // A drag may interrupt a snap, during which this is false. Unless it is set again, the end of
  // the drag would be ignored and the content left between pages.
  _canAcceptScrollMoves = true;
}

void MainMenuScrollLayer::OnDragEnded(float velocity) {
  // An animated navigation request during a drag clears the flag, so the later release can't
  // override the requested page.
  if (!_canAcceptScrollMoves) return;
  _scrollVelocityX = velocity;
  ReArrangeScrolls(false, false);
}

void MainMenuScrollLayer::OnScrollValueChanged(float value) {
  _scrollLastXValue = value;
  Signals::Get<MainMenuScrollValueChangedSignal>().Dispatch(value);
}

// The position is set to the target before anything moves, and a zero velocity leaves the choice
// to the position. With five pages, index 3 gives 0.75, which FindTargetPage turns back into 3.
void MainMenuScrollLayer::OnNavigationRequested(int index, bool isInstant) {
  _scrollLastXValue = PositionOf(index);
  _scrollVelocityX = 0;
  ReArrangeScrolls(isInstant, true);
}

int MainMenuScrollLayer::FindTargetPage() const {
  if (std::abs(_scrollVelocityX) >= FlingCanvasWidthsPerSecond * UIFrameHelper::GetUIFrameCanvasWidth()) {
    // Content thrown to the right uncovers the page on its left, so a positive velocity lowers the
    // index. At either end there is no such neighbour, and the position decides instead.
    const int neighbour = _selectedIndex + (_scrollVelocityX > 0 ? -1 : 1);
    if (neighbour >= 0 && neighbour < PageCount) return neighbour;
  }
  // The border lies halfway between two pages. With five pages the step is 0.25, so 0.3 is past
  // the first border at 0.125 but below the next at 0.375, which gives page 1.
  for (int page = 0; page < PageCount; ++page)
    if (_scrollLastXValue < PositionOf(page) + PositionOf(1) / 2) return page;
  // Reached when the content is pulled half a step or more past the last page.
  return PageCount - 1;
}

void MainMenuScrollLayer::ReArrangeScrolls(bool isInstant, bool withButton) {
  StopMotion();
  _canAcceptScrollMoves = false;
  const int page = FindTargetPage();
  // The index is stored before the dispatch, so listeners read the new page, and a listener that
  // navigates again is compared against it.
  if (std::exchange(_selectedIndex, page) != page)
    Signals::Get<MainMenuSelectedIndexChangedSignal>().Dispatch(page, withButton);
  if (_selectedIndex != page) return;  // a listener has navigated elsewhere
  _scrollLastXValue = PositionOf(page);
  Engine::ScrollView& view = menuScrollRect->ScrollRect();
  if (isInstant) {
    view.SetHorizontalPosition(PositionOf(page));
    return OnSnapFinished();
  }
  _snap = Engine::Tweens::ScrollX(view, PositionOf(page), Game::Common::Constants::NavigationMenuTransitionDuration)
              .OnComplete(this, &MainMenuScrollLayer::OnSnapFinished);
}

// Follows navigation requests as well as drags; the pages rely on it to turn off the canvases no
// longer in view.
void MainMenuScrollLayer::OnSnapFinished() {
  _canAcceptScrollMoves = true;
  Signals::Get<MainMenuDragEnded>().Dispatch();
}
