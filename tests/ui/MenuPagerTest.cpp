/*
 * Tests the five menu pages side by side, moved by tabs, by swipes and by signals that stand for
 * them. The scroll position runs from 0 to 1, so neighbouring pages are 0.25 apart and the home
 * page, index 2, lies at 0.5. A move is started by a tap or the end of a drag, and the pager then
 * snaps to a page, which takes up to half a second of World->Run(). While it moves all pages are
 * drawn, at rest just the selected one, and several tests use this to see which phase the pager is
 * in.
 */
#include "MenuFixture.h"
#include "engine/assets/Templates.h"
#include "engine/draw/Screen.h"
#include "engine/input/Seen.h"
#include "engine/input/Touches.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "support/RecordedAnalytics.h"
#include "ui/menu/pager/MainMenuScrollController.h"
#include "ui/menu/pager/MainMenuScrollLayer.h"
#include "ui/menu/pager/NavigationPanel.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"

namespace {

using testing::ElementsAre;

class MenuPagerTest : public MenuFixture {
 protected:
  static MainMenuScrollLayer& Pager() { return *UIFrameHelper::GetMainMenuScrollLayer(); }
  static Engine::ScrollView& View() { return Pager().menuScrollRect->ScrollRect(); }
  // Gives the indexes of the drawn pages as one text, such as 2 at rest or 01234 on the move.
  static std::string DrawnPages() {
    std::string drawn;
    for (const auto* page : UIFrameHelper::UIFrame->pages->GetAllInChildren<AMainMenuPanelController>())
      if (page->IsCanvasEnabled()) drawn += Engine::ToText(page->MenuIndex());
    return drawn;
  }
};

TEST_F(MenuPagerTest, ADragSnapsToTheNearestPageAndAFlingToTheNext) {
  // The speed that makes a drag a fling is 0.66 of the width per second, 712.8 here. A negative
  // speed leads to the higher page.
  const float fling = 0.66f * 1080;
  // One unit below the fling speed the nearest page wins. A strong fling at 0.74 still ends at 3,
  // not 4. Halfway points go to the higher page: 0.625 lies between 0.5 and 0.75 and gives 3,
  // 0.375 gives 2. Positions beyond the ends stay at the first or last page.
  const struct {
    int From;
    float Position, Velocity;
    int To;
  } cases[] = {{2, 0.51f, -fling, 3}, {2, 0.51f, -fling + 1, 2}, {2, 0.49f, fling, 1}, {2, 0.74f, -9000, 3},
               {2, 0.625f, 0, 3},     {2, 0.624f, 0, 2},         {2, 0.375f, 0, 2},    {0, 0, 5000, 0},
               {4, 1, -5000, 4},      {4, 1.2f, 0, 4},           {0, -0.1f, 0, 0}};
  for (const auto& c : cases) {
    SCOPED_TRACE(Format("from {} at {} with {}", c.From, c.Position, c.Velocity));
    // The true asks for a jump without a snap, so the page is alone in view on the next line.
    Send<NavigationMenuItemClickedSignal>(c.From, true);
    EXPECT_EQ(DrawnPages(), Engine::ToText(c.From));
    Send<MainMenuScrollRectDragBegin>();
    Send<MainMenuScrollRectScrollValueChanged>(c.Position);
    Send<MainMenuScrollRectDragEnded>(c.Velocity);
    World->Run(0.5, 0.1f);
    EXPECT_EQ(Pager().SelectedIndex(), c.To);
    EXPECT_NEAR(View().HorizontalPosition(), c.To * 0.25f, 1e-4);
    EXPECT_EQ(DrawnPages(), Engine::ToText(c.To));
  }
}

TEST_F(MenuPagerTest, ADragThatInterruptsASnapCancelsItsEndSignal) {
  const int& ends = Count<MainMenuDragEnded>();
  Do("tap tab3");
  EXPECT_EQ(DrawnPages(), "01234");
  Send<MainMenuScrollRectDragEnded>(9000.0f);  // ignored while the snap runs
  EXPECT_EQ(Pager().SelectedIndex(), 3);
  // Touching the pages stops the snap for good. A second is longer than any snap, so a signal that
  // was not cancelled would have come by then.
  Send<MainMenuScrollRectDragBegin>();
  World->Run(1);
  EXPECT_EQ(ends, 0);
  EXPECT_EQ(DrawnPages(), "01234") << "a page in view stays, wherever the pager was going";
  // Letting go without speed starts a new snap, and that one sends the single end signal.
  Send<MainMenuScrollRectDragEnded>(0.0f);
  World->Run(0.5);
  EXPECT_EQ(ends, 1);
}

TEST_F(MenuPagerTest, TabsFillTheBarWithTheSelectedOneUnderTheHighlight) {
  const int &ends = Count<MainMenuDragEnded>(), &changes = Count<MainMenuSelectedIndexChangedSignal>();
  // Page 4 is tapped twice on purpose: the second tap ends a move but does not change the
  // selection, hence five ends and four changes.
  for (const int page : {0, 4, 4, 1, 2}) {
    Do(Format("tap tab{}", page));
    World->Run(0.5);
    float left = 0;
    for (int i = 0; i < 5; ++i) {
      const Rect tab = *Engine::SeenRect(*NavigationPanel::GetNavigationMenuItemTransformByIndex(i));
      EXPECT_NEAR(tab.Min().x, left, 0.1) << page << " " << i;
      // The selected tab is twice as wide as the others: 360 + 4 * 180 = 1080 fills the bar. All
      // tabs before it are narrow, so the highlight starts at page * 180.
      left += i == page ? 360 : 180;
      EXPECT_NEAR(tab.Max().x, left, 0.1) << page << " " << i;
    }
    const Object& highlight = *ScreenOf<NavigationPanel>("NavigationPanel").scrollHighlightRectTransform;
    EXPECT_NEAR(Engine::SeenRect(highlight)->Min().x, page * 180, 0.1);
  }
  EXPECT_EQ(ends, 5);
  EXPECT_EQ(changes, 4);
}

TEST_F(MenuPagerTest, SwipingIsBlockedUntilTheLastReasonIsReleased) {
  // Moves the finger 300 to the left, which leads to the next page unless swiping is blocked.
  const auto swipe = [this] {
    Do("drag 800 900 500 900");
    World->Run(0.5);
    return Pager().SelectedIndex();
  };
  {
    // A holds its block until the end of the scope. B blocks twice and is free after one release,
    // so A alone keeps the page at 2.
    ScrollBlock held("A");
    held.Set(true);
    Send<MainMenuChangeScrollableStateRequest>("B", false);
    Send<MainMenuChangeScrollableStateRequest>("B", false);
    Send<MainMenuChangeScrollableStateRequest>("B", true);
    EXPECT_EQ(swipe(), 2);
  }
  EXPECT_EQ(swipe(), 3);

  // Playing a level and coming back drops reasons nobody released, and the swipe goes on from page
  // 3 to 4.
  Send<MainMenuChangeScrollableStateRequest>("never released", false);
  ASSERT_TRUE(StartLevel());
  Game().ChangeGameState(GameState::Menu);
  ASSERT_TRUE(WaitFor("MenuPanel"));
  EXPECT_EQ(swipe(), 4);
}

TEST_F(MenuPagerTest, TheDiaryListScrollsByItselfAndHandsSidewaysDragsToThePager) {
  RecordedAnalytics analytics;
  Do("tap tab4");
  World->Run(0.5);
  auto& list =
      *UIFrameHelper::UIFrame->FindScreen("MainMenuMetaPanel")->GetObject().GetInChildren<OptimizedScrollRect>();
  // A long content and a start in the middle leave room to scroll either way, however few entries
  // the diary has.
  list.Content().SetHeight(std::max(list.Content().Height(), 6000.0f));
  list.SetVerticalPosition(0.5f);
  Engine::Touches::Current().Turn({540, 1000}, {0, -1});
  World->Run(0.1);
  const float afterWheel = list.VerticalPosition();
  EXPECT_LT(afterWheel, 0.5f);
  // 300 upwards and 20 sideways counts as vertical, so the list moves and the pager stays at the
  // last page.
  Do("drag 540 1200 560 900");
  EXPECT_LT(list.VerticalPosition(), afterWheel);
  EXPECT_NEAR(View().HorizontalPosition(), 1, 1e-4);

  for (const int page : {3, 2}) {
    // Mostly sideways now: the first drag starts on the diary itself and must still reach the
    // pager.
    Do("drag 300 900 700 920");
    World->Run(0.5);
    EXPECT_EQ(Pager().SelectedIndex(), page);
  }
  EXPECT_THAT(analytics.Clicks(),
              testing::IsSupersetOf({"menu_navigation_bar/diary", "menu_navigation_bar/main_menu_scroll"}));
}

TEST_F(MenuPagerTest, APageCreatedAfterLoadingKnowsTheSelection) {
  Send<NavigationMenuItemClickedSignal>(3, true);
  for (const int index : {1, 3}) {
    // The index is set within the copy call, so the page has it when it first compares itself with
    // the selection.
    const Object& late = Engine::Templates::Find("screens/teams/TeamPanel")
                             ->CopyWith(UIFrameHelper::UIFrame->pages.Get(), [index](Object& copy) {
                               copy.Get<AMainMenuPanelController>()->menuIndex = index;
                             });
    EXPECT_EQ(late.Get<AMainMenuPanelController>()->IsCanvasEnabled(), index == 3);
  }
}

TEST_F(MenuPagerTest, TheEdgesSlideOutAndBackAlsoAcrossAWindowResize) {
  // A part that has slid off the screen has no seen rectangle, so each entry tells whether that
  // edge is in view.
  const auto seen = [] {
    return std::vector{Engine::SeenRect(*MainMenuPanel::GetActivePlayButton()).has_value(),
                       Engine::SeenRect(*MainMenuPanel::GetGoldIconTransform()).has_value(),
                       Engine::SeenRect(*NavigationPanel::GetNavigationMenuItemIconTransformByIndex(2)).has_value()};
  };
  int callbacks = 0;
  const Action<> count(this, [&callbacks] { ++callbacks; });
  const float playHeight = Engine::SeenRect(*MainMenuPanel::GetActivePlayButton())->Min().y;
  Send<RequestMainMenuCloseAnimation>(count);
  World->Run(0.4);
  EXPECT_EQ(callbacks, 1);
  EXPECT_THAT(seen(), ElementsAre(false, false, false));

  // The window changes while the edges are out. 900 by 1600 has the shape of 1080 by 1920, so the
  // play button should return to the height measured at the start.
  Engine::Screen::Current().SetWindow({900, 1600});
  // The delay has to be requested before the opening it holds back. Until 0.1 seconds before it
  // ends nothing is seen, and input stays blocked.
  Send<RequestInTransitionDelay>();
  Send<RequestMainMenuOpenAnimation>(count);
  World->Run(ConstantsManager::UIAnimationConstants().mainMenuTransitionStarAnimationDelay - 0.1);
  EXPECT_THAT(seen(), ElementsAre(false, false, false));
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
  World->Run(0.5);
  EXPECT_EQ(callbacks, 2);
  EXPECT_THAT(seen(), ElementsAre(true, true, true));
  EXPECT_NEAR(Engine::SeenRect(*MainMenuPanel::GetActivePlayButton())->Min().y, playHeight, 0.1);

  // An interrupted slide still calls back and leaves no block behind.
  Send<RequestMainMenuOpenAnimation>(count);
  // No time passes after this, so the callback of the broken slide must come during the call
  // itself.
  Send<RequestInstantMainMenuCloseAnimation>();
  EXPECT_EQ(callbacks, 3);
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
  EXPECT_TRUE(View().IsOn());
}

}  // namespace
