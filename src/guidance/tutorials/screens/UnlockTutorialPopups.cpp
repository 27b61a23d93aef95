// The popups that announce boosters, the win streak and teams.
#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "engine/canvas/RectTransform.h"
#include "engine/data/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/generic/InputHandler.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "guidance/tutorials/screens/MenuTutorialWindow.h"
#include "social/teams/TeamSaveData.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/menu/pager/NavigationMenuItem.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/UIAnchoredPositionYoyoAnimation.h"

namespace {

// Darkens the level start popup except for its boosters.
class BoosterUnlockTutorialPopup : public AWindowController<> {
 public:
  Ref<Object> frameContainer;
  float openDuration = 0.42f, tutorialSkipDelay = 0.66f, tutorialDuration = 3.5f;

  bool OnBackKey() override {
    UI_Close();
    return true;
  }

  void OnFrame() override {
    _tutorialTimeCounter += Time::Delta();
    const bool isTouched = Brivanta::Utility::GenericUtilities::InputHandler::GetMouseButtonDown();
    if (_tutorialTimeCounter > (isTouched ? tutorialSkipDelay : tutorialDuration)) UI_Close();
  }

 protected:
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    Signals::Get<RequestLevelStartPopupBoosterContainerCanvasOverriding>().Dispatch(true);
    _tutorialTimeCounter = 0;
    frameContainer->GetTransform().SetLocalScale(0.5f);
    Engine::Tweens::Scale(frameContainer, 1, openDuration).SetEase(Engine::Ease::OutBack);
  }

  void On_UIClose() override { Signals::Get<RequestLevelStartPopupBoosterContainerCanvasOverriding>().Dispatch(false); }

 private:
  float _tutorialTimeCounter = 0;

  BOOST_DESCRIBE_CLASS(BoosterUnlockTutorialPopup, (AWindowController<>),
                       (frameContainer, openDuration, tutorialSkipDelay, tutorialDuration), (), ())
};
ENGINE_COMPONENT(BoosterUnlockTutorialPopup);

// Darkens the level start popup except for its win streak, until the player taps that.
class WinStreakUnlockTutorialPopup : public AWindowController<> {
 public:
  Ref<Object> visibleArea;
  float normalLevelContentsAdditionalYPos = 0;  // how much lower the win streak lies on the popup of a hard level

  bool OnBackKey() override { return true; }

 protected:
  void AddListeners() override {
    Signals::Get<WinStreakInfoClicked>().AddListener(this, [this] {
      if (IsVisible()) UI_Close();
    });
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    using Game::Level::LevelDifficulty;
    const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
    const bool isLower = level && level->difficulty != LevelDifficulty::N && level->difficulty != LevelDifficulty::M;
    visibleArea->GetRect().SetAnchoredY(isLower ? -normalLevelContentsAdditionalYPos : 0);
    TutorialSaveData::SetWinStreakTutorialCompleted();
  }

 private:
  BOOST_DESCRIBE_CLASS(WinStreakUnlockTutorialPopup, (AWindowController<>),
                       (visibleArea, normalLevelContentsAdditionalYPos), (), ())
};
ENGINE_COMPONENT(WinStreakUnlockTutorialPopup);

// Points at the team tab of the navigation bar.
class TeamUnlockedTutorialPopup : public MenuTutorialWindow<> {
 public:
  Ref<Object> highlight;
  Ref<UIAnchoredPositionYoyoAnimation> arrow;
  Ref<GenericButton> teamButtonPlaceholder;

 protected:
  void AddListeners() override {
    MenuTutorialWindow::AddListeners();
    teamButtonPlaceholder->Clicked.Add(this, [this] {
      UI_Close();
      Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(TeamTabIndex, false);
      TallymetricEventHelper::SendTutorialEvent(TutorialStep::team, 2, "team_panel");
    });
  }

  void On_UIOPen() override {
    MenuTutorialWindow::On_UIOPen();
    TeamSaveData::_isTutorialShown = true;
    const float x = NavigationMenuItem::GetMenuItemXPositionByIndex(TeamTabIndex);
    highlight->GetRect().SetAnchoredX(x);
    arrow->UpdateStartAnchorXPosition(x);
    arrow->UpdateStopAnchorXPosition(x);
    teamButtonPlaceholder->GetObject().GetRect().FitOnto(highlight->GetRect());
    TallymetricEventHelper::SendTutorialEvent(TutorialStep::team, 1, "main_menu");
  }

 private:
  static constexpr int TeamTabIndex = 3;

  BOOST_DESCRIBE_CLASS(TeamUnlockedTutorialPopup, (MenuTutorialWindow<>), (highlight, arrow, teamButtonPlaceholder), (),
                       ())
};
ENGINE_COMPONENT(TeamUnlockedTutorialPopup);

const ScreenRoute UnlockTutorialRoutes[] = {
    ScreenRoute::Open<RequestShowTeamUnlockedPopup>("TeamUnlockedTutorialPopup"),
    ScreenRoute::Handle<WinStreakTutorialRequested>([](UIFrame& frame) {
      if (!TutorialManager::AreTutorialsDisabled) frame.OpenWindow("WinStreakUnlockTutorialPopup_New");
    })};

}  // namespace
