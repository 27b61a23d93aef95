// The popups that announce boosters, the win streak and teams.
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tweens.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "guidance/tutorials/screens/MenuTutorialWindow.h"
#include "guidance/tutorials/screens/TutorialBubble.h"
#include "guidance/tutorials/screens/TutorialTapWidget.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/level/start/LevelStartPopup.h"
#include "ui/menu/pager/MainMenuPages.h"
#include "ui/menu/pager/NavigationMenuItem.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/UIAnchoredPositionYoyoAnimation.h"

namespace {

// Base of the popups that darken the level start popup except for one section, which that popup lifts.
class StartPopupTutorial : public AWindowController<> {
 public:
  Ref<TutorialBubble> bubble;
  Ref<TutorialTapWidget> hand;

 protected:
  // Overrides have to call this, or the start popup would be darkened twice.
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    Signals::Get<HideDarkenBgSignal>().Dispatch();  // this popup has its own shade
  }

  // The cast gives null when the screen is of another type, so callers check the result in each
  // frame before they use it.
  static const LevelStartPopup* StartPopup() {
    return dynamic_cast<LevelStartPopup*>(UIFrameHelper::UIFrame->FindScreen("LevelStartPopup_WinStreak_Variant_New"));
  }

  // Called in each frame, because the section moves when the start popup's banner arrives.
  void PointAt(const Object& section, const Object& control) {
    const Rect area = bubble->AreaOf(section);
    // For a section whose top is at 300 and a bubble 200 high, the height asked for is 300 + 120 =
    // 420. With the bubble's pivot in its middle, that leaves a gap of a tenth of its height.
    bubble->PlaceNear({0, area.Max().y + bubble->GetRect().Height() * 0.6f}, {area});
    hand->ShowAt(control.GetRect().WorldCenter());
  }

 private:
  BOOST_DESCRIBE_CLASS(StartPopupTutorial, (AWindowController<>), (bubble, hand), (), ())
};

// Presents the boosters until the player touches the screen or a few seconds have passed.
class BoosterUnlockTutorialPopup : public StartPopupTutorial {
 public:
  Ref<Object> frameContainer;
  float openDuration = 0.42f, tutorialSkipDelay = 0.66f, tutorialDuration = 3.5f;

  // Unlike a touch, the back key closes the popup without waiting for tutorialSkipDelay.
  bool OnBackKey() override {
    UI_Close();
    return true;
  }

  void OnLate() override {
    if (const LevelStartPopup* start = StartPopup())
      PointAt(start->boosterSelectionContainerCanvas->GetObject(), start->rocketBoosterUIItem->GetObject());
    // Time also counts while the start popup is not found, so this popup still closes on its own.
    _tutorialTimeCounter += Time::Delta();
    const bool isTouched = Brivanta::Utility::GenericUtilities::InputHandler::GetMouseButtonDown();
    // With the defaults, a touch seen at 0.5 seconds does nothing and is not remembered, one seen
    // at 1 second closes the popup, and without a touch it closes after 3.5.
    if (_tutorialTimeCounter > (isTouched ? tutorialSkipDelay : tutorialDuration)) UI_Close();
  }

 protected:
  void On_UIOPen() override {
    StartPopupTutorial::On_UIOPen();
    Signals::Get<RequestLevelStartPopupBoosterContainerCanvasOverriding>().Dispatch(true);
    // Starts from zero again, because the same object may be opened more than once.
    _tutorialTimeCounter = 0;
    frameContainer->GetTransform().SetLocalScale(0.5f);
    // OutBack overshoots, so the frame grows a little beyond its full size before it settles.
    Engine::Tweens::Scale(frameContainer, 1, openDuration).SetEase(Engine::Ease::OutBack);
  }

  // The counterpart of the dispatch on opening; without it the booster section would stay lifted
  // above the start popup.
  void On_UIClose() override { Signals::Get<RequestLevelStartPopupBoosterContainerCanvasOverriding>().Dispatch(false); }

 private:
  float _tutorialTimeCounter = 0;

  BOOST_DESCRIBE_CLASS(BoosterUnlockTutorialPopup, (StartPopupTutorial),
                       (frameContainer, openDuration, tutorialSkipDelay, tutorialDuration), (), ())
};
ENGINE_COMPONENT(BoosterUnlockTutorialPopup);

// Presents the win streak until the player taps it.
class WinStreakUnlockTutorialPopup : public StartPopupTutorial {
 public:
  // Swallows the key without closing, so the player has to tap the win streak or leave the start
  // popup.
  bool OnBackKey() override { return true; }

  void OnLate() override {
    const LevelStartPopup* start = StartPopup();
    if (!start || !start->IsVisible()) return UI_Close();  // nothing is left to tap
    PointAt(*start->winStreakTransform, start->winStreakInfoButton->GetObject());
  }

 protected:
  void AddListeners() override {
    // The button belongs to the start popup, so its click arrives as a signal. That can also
    // happen while this popup is not showing, hence the check.
    Signals::Get<WinStreakInfoClicked>().AddListener(this, [this] {
      if (IsVisible()) UI_Close();
    });
  }

  void On_UIOPen() override {
    StartPopupTutorial::On_UIOPen();
    // Saved on opening, so the tutorial counts as completed even when the player quits before the
    // tap.
    TutorialSaveData::SetWinStreakTutorialCompleted();
  }

 private:
  BOOST_DESCRIBE_CLASS(WinStreakUnlockTutorialPopup, (StartPopupTutorial), (), (), ())
};
ENGINE_COMPONENT(WinStreakUnlockTutorialPopup);

// Points at the team tab of the navigation bar.
class TeamUnlockedTutorialPopup : public MenuTutorialWindow<> {
 public:
  Ref<Object> highlight;
  Ref<UIAnchoredPositionYoyoAnimation> arrow;
  Ref<GenericButton> teamButtonPlaceholder;

  // The tab moves when the window changes its shape.
  void OnLate() override {
    // The same x goes to the highlight and to both ends of the arrow's path, so the arrow does not
    // drift sideways. The placeholder is fitted last, because it copies the highlight's new
    // position.
    const float x = NavigationMenuItem::GetMenuItemXPositionByIndex(MainMenuPages::Team);
    highlight->GetRect().SetAnchoredX(x);
    arrow->UpdateStartAnchorXPosition(x);
    arrow->UpdateStopAnchorXPosition(x);
    teamButtonPlaceholder->GetObject().GetRect().FitOnto(highlight->GetRect());
  }

 protected:
  void AddListeners() override {
    MenuTutorialWindow::AddListeners();
    // The placeholder lies over the highlighted tab and takes its click, so the signal has to pass
    // the click on to the navigation.
    teamButtonPlaceholder->Clicked.Add(this, [this] {
      UI_Close();
      Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Team, false);
      TallymetricEventHelper::SendTutorialEvent(TutorialStep::team, 2, "team_panel");
    });
  }

  void On_UIOPen() override {
    MenuTutorialWindow::On_UIOPen();
    TutorialSaveData::SetTeamTutorialShown();
    // Step 1 is sent on opening and step 2 on the click, so a showing that ends without the click
    // leaves just step 1.
    TallymetricEventHelper::SendTutorialEvent(TutorialStep::team, 1, "main_menu");
  }

 private:
  BOOST_DESCRIBE_CLASS(TeamUnlockedTutorialPopup, (MenuTutorialWindow<>), (highlight, arrow, teamButtonPlaceholder), (),
                       ())
};
ENGINE_COMPONENT(TeamUnlockedTutorialPopup);

const ScreenRoute UnlockTutorialRoutes[] = {
    ScreenRoute::Open<RequestShowTeamUnlockedPopup>("TeamUnlockedTutorialPopup"),
    ScreenRoute::Handle<WinStreakTutorialRequested>([](UIFrame& frame) {
      // The flag is read when the request arrives; a request that comes while it is set is
      // dropped, not kept for later.
      if (!TutorialManager::AreTutorialsDisabled) frame.OpenWindow("WinStreakUnlockTutorialPopup_New");
    })};

}  // namespace
