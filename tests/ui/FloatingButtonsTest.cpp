/*
 * Checks which event buttons the floating columns of the main menu show and in what order, and
 * that full columns fit the window and stay cheap to run. Fake buttons act as their own managers,
 * so a test sets the running state and the unlock level directly. A controller sorts and limits
 * them when the panel opens or a button's data changes, and Shown reads the result from the object
 * tree. Two tests fill the real columns instead.
 */
#include "MenuFixture.h"
#include "engine/assets/Templates.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/input/Seen.h"
#include "events/framework/AEventButton.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialPopupProperties.h"
#include "player/GlobalSaveData.h"
#include "support/Allocations.h"
#include "ui/menu/floating/FloatingButtonColumn.h"
#include "ui/menu/floating/MainMenuFloatingButtonController.h"
#include "ui/menu/floating/MainMenuFloatingButtonRemoteSettings.h"

namespace {

using ButtonSettings = MainMenuFloatingButtonRemoteSettings;
using ManagerName = ManagerIdentifierName;

// A button that is its own manager.
class FakeEventButton : public AEventButton, public IBaseEventManager {
 public:
  ManagerName Identifier = {};
  int UnlockLevel = 0;
  bool IsRunning = true, AllowsTeaser = true;

  using AEventButton::ChangeExclamationSignState;
  using AEventButton::isInClaimState;
  using IBaseEventManager::DataUpdated;
  IBaseEventManager* BaseEventManager() const override { return const_cast<FakeEventButton*>(this); }
  int UnlockLevelUsedByForeshadowing() const override { return UnlockLevel; }
  ManagerName GetManagerIdentifierName() const override { return Identifier; }
  // A teaser ignores the level and the running state; a normal button needs both, and reaching the
  // unlock level exactly is enough.
  bool CanShowInMainMenu(EventButtonShowType type) override {
    return type == EventButtonShowType::Foreshadow ? AllowsTeaser : IsRunning && GlobalSaveData::Level() >= UnlockLevel;
  }
  void OnCreated() override {}

 protected:
  void OnGenericButtonClicked() override {}
  void UpdateView() override {}
};

class ButtonWithoutEvent : public AEventButton {
 public:
  bool IsWanted = true;

  bool CanBeShown() const override { return IsWanted; }
  // Falls between the 22 of TeamBattleEvent and the 24 of TeamProgressiveEvent, which the order
  // test relies on.
  float Order() const override { return 23; }
  void OnCreated() override {}

 protected:
  void OnGenericButtonClicked() override {}
  void UpdateView() override {}
};

// Uses a controller of its own, so that the buttons of the real features stay out of the way.
class FloatingButtonsTest : public MenuFixture {
 protected:
  void SetUp() override {
    MenuFixture::SetUp();
    ButtonSettings::FloatingOrderMaxCount = 5;
    Object& holder = Object::New("column", &Home().GetObject());
    Controller = holder.Add<MainMenuFloatingButtonController>();
    Controller->leftColumn = holder;
  }

  // The object is named after its manager, since Shown lists object names. The sign and the canvas
  // are assigned before the controller gets the button, so it is complete when it is first judged.
  FakeEventButton& AddButton(ManagerName name, int unlockLevel = 0, KnotwellEventType type = {}) {
    Object& object = Object::New(Engine::EnumName(name), &Controller->GetObject());
    auto& button = object.Add<FakeEventButton>();
    button.Identifier = name;
    button.UnlockLevel = unlockLevel;
    button.exclamationSignRT = Object::New("sign", &object);
    button.exclamationSignRT->SetActive(false);
    button.canvas = object.Add<Engine::Canvas>();
    Controller->Add(object, {HomeSlot::LeftColumn, "", type});
    return button;
  }
  // Lists the active buttons in sibling order and marks a teaser with '?', so one string checks
  // choice, order and kind. Hidden buttons drop out because inactive objects are not collected.
  std::string Shown() const {
    std::string names;
    for (const auto* button : Controller->GetObject().GetAllInChildren<FakeEventButton>())
      names += button->GetObject().Name() + (button->ShowType() == EventButtonShowType::Foreshadow ? "? " : " ");
    return names;
  }
  static void FillRealColumns(int count) {
    for (const auto& column :
         {Home().mainMenuFloatingButtonController->leftColumn, Home().mainMenuFloatingButtonController->rightColumn})
      for (int i = 0; i < count; ++i) Engine::Templates::Find("menu/NewsButton")->Copy(column.Get()).SetActive(true);
  }

  Ref<MainMenuFloatingButtonController> Controller;
};

TEST_F(FloatingButtonsTest, FiveButtonsShowByPriorityAndALitSignMovesOneUp) {
  AddButton(ManagerName::SevenStreakEvent);
  FakeEventButton& rush = AddButton(ManagerName::RushEvent);
  AddButton(ManagerName::WinStreakEvent);
  AddButton(ManagerName::LevelRace);
  AddButton(ManagerName::TeamBattleEvent);
  FakeEventButton& badges = AddButton(ManagerName::BadgeRaceEvent);
  Controller->MainMenuPanelOnUIOpen();
  EXPECT_EQ(Shown(), "BadgeRaceEvent TeamBattleEvent WinStreakEvent LevelRace RushEvent ");
  // RushEvent climbs from fifth place to third, past WinStreakEvent and LevelRace but not
  // TeamBattleEvent. The new order appears without opening the panel again.
  rush.ChangeExclamationSignState(true);
  EXPECT_EQ(Shown(), "BadgeRaceEvent TeamBattleEvent RushEvent WinStreakEvent LevelRace ");
  // The stopped event frees a place, which SevenStreakEvent, sixth until now, takes.
  badges.IsRunning = false;
  badges.DataUpdated();
  EXPECT_EQ(Shown(), "TeamBattleEvent RushEvent WinStreakEvent LevelRace SevenStreakEvent ");
}

TEST_F(FloatingButtonsTest, ButtonsWithoutRoomWaitBehindMoreButNeverOneWithAClaim) {
  ButtonSettings::FloatingOrderMaxCount = 2;
  // The home screen's own controller is used here, because this test needs a left column with a
  // FloatingButtonColumn and its more button.
  Controller = Home().mainMenuFloatingButtonController;
  AddButton(ManagerName::BadgeRaceEvent);
  AddButton(ManagerName::TeamBattleEvent);
  AddButton(ManagerName::RushEvent).ChangeExclamationSignState(true);
  // With two places, the claim takes the last one from TeamBattleEvent although SevenStreakEvent
  // sorts last. The two left over give '2 more', and the lit sign of the hidden RushEvent carries
  // over to the more button.
  AddButton(ManagerName::SevenStreakEvent).isInClaimState = true;
  Controller->MainMenuPanelOnUIOpen();
  EXPECT_EQ(Shown(), "BadgeRaceEvent SevenStreakEvent ");
  const auto* column = Controller->leftColumn->Get<FloatingButtonColumn>();
  EXPECT_EQ(column->moreLabel->text, "2 more");
  EXPECT_TRUE(column->moreSign->IsActive());
  column->more->Click();
  EXPECT_EQ(Shown(), "BadgeRaceEvent TeamBattleEvent RushEvent SevenStreakEvent ");
  column->more->Click();
  EXPECT_EQ(Shown(), "BadgeRaceEvent SevenStreakEvent ");
  column->more->Click();
  Send<RequestInstantMainMenuCloseAnimation>();
  EXPECT_FALSE(column->isUnfolded) << "two columns are too wide to leave the picture";
}

TEST_F(FloatingButtonsTest, AButtonWithoutAnEventHasItsOwnOrderAndCondition) {
  Object& object = Object::New("own", &Controller->GetObject());
  auto& own = object.Add<ButtonWithoutEvent>();
  Controller->Add(object, {HomeSlot::LeftColumn, ""});
  const FakeEventButton& above = AddButton(ManagerName::TeamBattleEvent);       // 22
  const FakeEventButton& below = AddButton(ManagerName::TeamProgressiveEvent);  // 24
  Controller->MainMenuPanelOnUIOpen();
  EXPECT_TRUE(own.IsActive());
  EXPECT_LT(above.GetObject().SiblingIndex(), object.SiblingIndex());
  EXPECT_LT(object.SiblingIndex(), below.GetObject().SiblingIndex());
  own.IsWanted = false;
  own.CheckForShow();
  EXPECT_FALSE(own.IsActive());
}

TEST_F(FloatingButtonsTest, TheTwoNearestLockedEventsTeaseBelowTheOpenOnes) {
  ButtonSettings::FloatingForeshadowingActive = true;
  AddButton(ManagerName::SevenStreakEvent);
  AddButton(ManagerName::RushEvent, 30);
  AddButton(ManagerName::LevelRace, 30);
  AddButton(ManagerName::BadgeRaceEvent, 20);
  AddButton(ManagerName::TeamBattleEvent, 18).AllowsTeaser = false;
  AddButton(ManagerName::WinStreakEvent, 46);
  // At 14 nothing is teased, though BadgeRaceEvent is 6 levels away. At 15 TeamBattleEvent would
  // be nearest but forbids a teaser, so BadgeRaceEvent at 20 and LevelRace at 30 get the two
  // places; RushEvent, also at 30, sorts behind. At 20 TeamBattleEvent and BadgeRaceEvent are open
  // and both events at 30 tease. At 30 five open buttons fill the limit, and WinStreakEvent at 46
  // is not shown.
  const std::pair<int, const char*> cases[] = {
      {14, "SevenStreakEvent "},
      {15, "SevenStreakEvent BadgeRaceEvent? LevelRace? "},
      {20, "BadgeRaceEvent TeamBattleEvent SevenStreakEvent LevelRace? RushEvent? "},
      {30, "BadgeRaceEvent TeamBattleEvent LevelRace RushEvent SevenStreakEvent "}};
  for (const auto& [level, shown] : cases) {
    GlobalSaveData::_level = level;
    Controller->MainMenuPanelOnUIOpen();
    EXPECT_EQ(Shown(), shown) << level;
  }
}

TEST_F(FloatingButtonsTest, UnreadablePrioritiesFallBackAndTheFirstOfADoubleNameCounts) {
  ButtonSettings::FloatingOrderLeftPriorities = "{broken";
  ButtonSettings::FloatingOrderRightPriorities = R"({"RushEvent": 3, "PiggyBank": 7})";
  // The broken left list falls back to other values, and its 54 wins over the 3 from the right
  // list; PiggyBank comes from the right one. Three lookups log one error, so the failed parse is
  // not repeated.
  EXPECT_EQ(ButtonSettings::GetFloatingButtonPriority(ManagerName::RushEvent), 54);
  EXPECT_EQ(ButtonSettings::GetFloatingButtonPriority(ManagerName::PiggyBank), 7);
  EXPECT_EQ(ButtonSettings::GetFloatingButtonPriority(ManagerName::Team), 1);
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(FloatingButtonsTest, TheRushTutorialRaisesItsButtonUntilItCloses) {
  Home().mainMenuFloatingButtonController->Destroy();  // or it would answer the request too
  FakeEventButton& rush = AddButton(ManagerName::RushEvent, 0, KnotwellEventType::RushEvent);
  std::shared_ptr<TutorialPopupProperties> asked;
  Signals::Get<RequestShowTutorial>().AddListener(this,
                                                  [&asked](const decltype(asked)& properties) { asked = properties; });
  TutorialManager::AreTutorialsDisabled = true;
  Send<RequestStartRushEventTutorial>();
  World->Run(1);
  EXPECT_FALSE(asked);
  TutorialManager::AreTutorialsDisabled = false;
  // Input is blocked from the request until the popup has been asked for, which happens within a
  // second.
  Send<RequestStartRushEventTutorial>();
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
  World->Run(1);
  ASSERT_TRUE(asked);
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
  EXPECT_EQ(asked->arrowCustomParent, &rush.GetObject());
  // The button's canvas overrides the sorting while the popup is up; OnClose has to put it back.
  EXPECT_TRUE(rush.canvas->OverridesSorting());
  asked->OnClose();
  EXPECT_FALSE(rush.canvas->OverridesSorting());
}

TEST_F(FloatingButtonsTest, FullColumnsLeaveTheSceneAndThePlayButtonFreeInEveryWindow) {
  FillRealColumns(8);  // more than the default limit, which the remote config can raise
  for (const Vec2Int window : {Vec2Int(1200, 1600), {900, 2100}, {1080, 1920}}) {
    Engine::Screen::Current().SetWindow(window);
    World->Run(0.1);
    const float sceneHalfWidth =
        340 * MainMenuPanel::MetaSceneBgImage()->GetObject().Parent()->GetTransform().LocalScale().x;
    const float playTop = Engine::SeenRect(*MainMenuPanel::GetActivePlayButton())->Max().y;
    const auto buttons = Home().GetObject().GetAllInChildren<AEventButton>();
    // Keeps the loop below from passing on a list that is too short: two columns of 8 make 16.
    ASSERT_GE(buttons.size(), 16u);
    for (const AEventButton* button : buttons) {
      const Rect seen = *Engine::SeenRect(button->GetObject());
      EXPECT_GT(seen.Min().y, playTop) << window.y;
      // 540 is the middle of the x axis here. A button from 20 to 160 gives max(380, -520) = 380,
      // the gap on its own side; one that spans the middle gives a negative value and fails.
      EXPECT_GE(std::max(540 - seen.Max().x, seen.Min().x - 540), sceneHalfWidth) << window.y;
    }
  }
}

TEST_F(FloatingButtonsTest, AQuietFrameWithFullColumnsAllocatesNothing) {
  FillRealColumns(5);
  const auto frame = [this] {
    World->Step(1.0f / 60);
    Engine::Drawing::Current().Collect();
  };
  // About two seconds of frames run first, so that one-time allocations are over before the count
  // starts.
  for (int i = 0; i < 130; ++i) frame();
  int framesThatAllocate = 0;
  // 60 frames are one second, so a timer that ticks once a second falls into this span about once.
  for (int i = 0; i < 60; ++i) {
    const Allocations allocations;
    frame();
    framesThatAllocate += allocations.Count() > 0;
  }
  EXPECT_LE(framesThatAllocate, 3);  // the ticks of the timers that run once a second
}

}  // namespace
