/*
 * Checks how the UI frame opens, closes, queues and layers screens, and how it handles touches,
 * errors and changed templates. Test screens are written as JSON and built from three small
 * components registered here: a window, a panel and a one-second transition. The window logs its
 * hooks to a global list, and the fixture gathers the input-block signals in a string, so a test
 * can compare exact sequences. The list outlives a test, so the fixture clears it first.
 */
#include "FrameScene.h"
#include "board/effects/camera/CameraManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/ATransitionComponent.h"
#include "ui/framework/InfoDialog.h"
#include "ui/widgets/controls/GenericButton.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;
std::map<std::string, std::function<void()>> then;  // extra actions, by the hook's log line

class TestProperties : public WindowProperties {
 public:
  std::string Name = "own";
};

class TestWindow : public AWindowController<TestProperties> {
 public:
  // The line is logged before its extra action runs, so a hook that throws still leaves its line.
  void Say(const std::string& what) {
    heard.push_back(ScreenId() + " " + what);
    if (const auto found = then.find(heard.back()); found != then.end()) found->second();
  }

 protected:
  void AddListeners() override {
    InTransitionFinished.Add(this, [this] { Say("is in"); });
    OutTransitionFinished.Add(this, [this] { Say("is out"); });
    Say("listens");
  }
  void OnPropertiesSet() override { Say("has " + Properties().Name); }
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    Say("opens");
  }
  void On_UIClose() override { Say("closes"); }
  void OnEnabled() override { Say("is shown"); }
  BOOST_DESCRIBE_CLASS(TestWindow, (AWindowController<TestProperties>), (), (), ())
};
ENGINE_COMPONENT(TestWindow);

class TestPanel : public APanelController<> {
  BOOST_DESCRIBE_CLASS(TestPanel, (APanelController<>), (), (), ())
};
ENGINE_COMPONENT(TestPanel);

class TestTransition : public ATransitionComponent {
 public:
  // The tween does nothing but last a second; its id lets a test kill it midway. EndWith ties the
  // callback that reports the end of the transition to this tween.
  void Animate(Transform&, const Action<>& callWhenFinished) override {
    heard.push_back(isOut ? "goes" : "comes");
    EndWith(Engine::Tweens::Call(1, Action<>(this, [] {})).SetId("transition"), callWhenFinished);
  }
  BOOST_DESCRIBE_CLASS(TestTransition, (ATransitionComponent), (), (), ())
};
ENGINE_COMPONENT(TestTransition);

const std::string Moving = R"(, {"type": "TestTransition"}, {"type": "TestTransition", "fields": {"isOut": true}})";
std::string Window(const std::string& properties = {}) {
  return R"({"type": "TestWindow", "fields": {"properties": {)" + properties + "}}}";
}
std::string Popup(const std::string& more = {}) { return Window(R"("isPopup": true)" + more); }

class ScreensTest : public FrameTest {
 protected:
  ScreensTest() {
    heard.clear();
    then.clear();
    // Blocks grows by '+A' when A blocks the input and by '-A' when it lets go, so '+A-A' is one
    // balanced pair.
    Signals::Get<UIManagerChangeUserInputBlocking>().AddListener(
        &_owner, [this](const std::string& who, bool blocks) { Blocks += blocks ? "+" + who : "-" + who; });
  }
  std::vector<std::string> Take() { return std::exchange(heard, {}); }
  bool IsOpen(const std::string& screenId) const { return Frame->FindScreen(screenId)->IsVisible(); }

  std::string Blocks;

 private:
  Tracked _owner;
};

TEST_F(ScreensTest, AfterAChangeOfItsTemplateAScreenIsCreatedAgainAtTheNextOpening) {
  Assets.WriteScreen("A", Window());
  Frame->OpenWindow("A");
  const Ref<UIScreen> before = Frame->FindScreen("A");
  Assets.WriteScreen("A", Window(), R"("name": "new")");
  const auto file = Engine::AssetRoot() / "templates/screens/A.json";
  // Moves the file time 5 s ahead, since two writes in quick succession could carry the same time
  // and pass for unchanged.
  std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) + std::chrono::seconds(5));
  Engine::Templates::Current().ReloadIfChanged();
  Frame->OpenWindow("A");
  EXPECT_EQ(Frame->FindScreen("A"), before.Get()) << "an open screen stays";
  Frame->CloseWindow("A");
  Frame->OpenWindow("A");
  World->Run(0.1);
  EXPECT_FALSE(before);
  EXPECT_TRUE(IsOpen("A"));
}

TEST_F(ScreensTest, AFloatingMessageMakesRoomForAWindow) {
  Assets.WriteScreen("A", Window());
  const InfoDialog& dialog = *Frame->infoDialog;
  UIFrameHelper::ShowInfoDialog("Read me");
  World->Run(0.5);
  Frame->OpenWindow("A");
  World->Run(0.9);
  EXPECT_TRUE(dialog.IsEnabled());
  World->Run(0.3);
  EXPECT_FALSE(dialog.IsEnabled());
}

TEST_F(ScreensTest, HooksRunInOrder) {
  Assets.WriteScreen("A", Window() + Moving);
  Frame->OpenWindow("A");
  // AddListeners runs once, at creation, so 'A listens' is missing from the later openings. The
  // transition starts before On_UIOpen, and input stays blocked until it ends.
  EXPECT_THAT(Take(), ElementsAre("A listens", "A has own", "A is shown", "comes", "A opens"));
  EXPECT_EQ(Blocks, "+A");
  World->Run(1.1);
  EXPECT_THAT(Take(), ElementsAre("A is in"));
  EXPECT_EQ(Blocks, "+A-A");

  // An open screen only takes the new properties.
  const auto properties = std::make_shared<TestProperties>();
  properties->Name = "new";
  Frame->OpenWindow("A", properties);
  EXPECT_THAT(Take(), ElementsAre("A has new"));

  Frame->CloseWindow("A");
  EXPECT_THAT(Take(), ElementsAre("goes"));
  // A closing screen counts as not visible from the start of its way out, while its close hook
  // waits for the end.
  EXPECT_FALSE(IsOpen("A"));
  World->Run(1.1);
  EXPECT_THAT(Take(), ElementsAre("A closes", "A is out"));
  Frame->ShowScreen("A");
  EXPECT_THAT(Take(), ElementsAre("A has own", "A is shown", "comes", "A opens"));
  // Reopening ends the out-transition at once.
  World->Run(1.1);
  Frame->CloseWindow("A");
  Take();
  Frame->ShowScreen("A");
  EXPECT_THAT(Take(), ElementsAre("A closes", "A is out", "A has own", "A is shown", "comes", "A opens"));
  EXPECT_TRUE(IsOpen("A"));

  // What was opened in the same frame has not been seen, so it does not move out.
  Frame->HideAll();
  EXPECT_THAT(Take(), ElementsAre("A is in", "A closes", "A is out"));

  // Without a transition listeners still hear of the end after the opening.
  Assets.WriteScreen("B", Window());
  Frame->OpenWindow("B");
  EXPECT_THAT(Take(), ElementsAre("B listens", "B has own", "B is shown", "B opens", "B is in"));
}

TEST_F(ScreensTest, TheInputBlockIsReleasedHoweverATransitionEnds) {
  // Ways to cut off a transition midway. If one of them left the block behind, input would stay
  // blocked with no transition left to release it.
  struct Case {
    const char* Name;
    std::function<void()> End;
  } const cases[] = {
      {"killed", [] { Engine::Tweens::Kill("transition"); }},
      {"destroyed", [this] { Frame->FindScreen("A")->GetObject().DestroyNow(); }},
      {"switched off", [this] { Frame->FindScreen("A")->GetObject().SetActive(false); }},
      {"its layer hidden", [this] { Frame->windowLayer->SetActive(false); }},
      {"closed", [this] { Frame->HideAll(false); }},
  };
  Assets.WriteScreen("A", Window() + Moving);
  for (const Case& c : cases) {
    SCOPED_TRACE(c.Name);
    // Undoes the previous case, which may have left the layer off or a screen open. Blocks is
    // cleared after that, so signals from the clean-up do not count.
    Frame->windowLayer->SetActive(true);
    Frame->HideAll(false);
    Blocks.clear();
    Frame->OpenWindow("A");
    EXPECT_EQ(Blocks, "+A");
    c.End();
    World->Step(0.02f);
    EXPECT_EQ(Blocks, "+A-A");
  }
}

TEST_F(ScreensTest, AnErrorInAHookEndsThatHookOnly) {
  Assets.WriteScreen("A", Window() + Moving);
  // These hooks lie around both transitions, so the signals must still read '+A-A' twice and the
  // screen must end up switched off. Each of the three errors is logged once.
  then["A has own"] = then["A opens"] = then["A closes"] = [] { throw std::runtime_error("broken"); };
  Frame->OpenWindow("A");
  World->Run(1.1);
  Frame->CloseWindow("A");
  World->Run(1.1);
  EXPECT_EQ(Blocks, "+A-A+A-A");
  EXPECT_FALSE(Frame->FindScreen("A")->GetObject().IsSetActive());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken"), HasSubstr("broken"), HasSubstr("broken")));
}

TEST_F(ScreensTest, ScreensThatCannotBeOpenedAreLogged) {
  Assets.WriteScreen("A", Window());
  Assets.WriteScreen("P", R"({"type": "TestPanel"})");
  Frame->OpenWindow("Missing");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("screens/Missing")));
  // The failed load is remembered, so a second try and the closing calls log nothing; ShowScreen
  // has a message of its own.
  Frame->OpenWindow("Missing");
  Frame->CloseWindow("Missing");
  Frame->HidePanel("Missing");
  EXPECT_THAT(TakeErrors(), IsEmpty());
  Frame->ShowScreen("Missing");
  EXPECT_THAT(TakeErrors(), ElementsAre("Tried to open Screen id Missing but it's not registered as Window or Panel!"));
  // Two different refusals: A expects TestProperties and gets the plain base, and P is a panel
  // opened as a window.
  Frame->OpenWindow("A", std::make_shared<WindowProperties>());
  Frame->OpenWindow("P");
  EXPECT_THAT(TakeErrors(), testing::SizeIs(2));
  EXPECT_FALSE(IsOpen("A"));
}

TEST_F(ScreensTest, PopupsShowTheShadeAndQueuedOnesWait) {
  std::vector<int> counts;
  Frame->PopupLayerActiveScreenCountChanged.Add(Frame.Get(), [&counts](int count) { counts.push_back(count); });
  for (const char* name : {"A", "B"}) Assets.WriteScreen(name, Popup());
  for (const char* name : {"Q1", "Q2"}) Assets.WriteScreen(name, Popup(R"(, "windowQueuePriority": "Enqueue")"));
  Frame->OpenWindow("A");
  EXPECT_TRUE(Frame->shade->GetObject().IsActive());
  Frame->OpenWindow("Q1");
  Frame->OpenWindow("Q2");
  // B is not queued and opens over A, which makes the count 2. Closing A leaves 1, so Q1 still
  // waits; closing B gives 0, and then Q1 opens and gives 1. Q2 goes on waiting behind Q1.
  Frame->OpenWindow("B");
  EXPECT_THAT(counts, ElementsAre(1, 2));
  Frame->CloseWindow("A");
  EXPECT_FALSE(IsOpen("Q1"));
  Frame->CloseWindow("B");
  EXPECT_TRUE(IsOpen("Q1"));
  EXPECT_FALSE(IsOpen("Q2"));
  EXPECT_THAT(counts, ElementsAre(1, 2, 1, 0, 1));
  // Hiding everything also empties the queue, or Q2 would open now that Q1 is gone.
  Frame->HideAll();
  World->Run(0.5);
  EXPECT_FALSE(IsOpen("Q2"));
  EXPECT_FALSE(Frame->shade->GetObject().IsActive());
}

TEST_F(ScreensTest, AWindowHidesTheOneItCovers) {
  Assets.WriteScreen("A", Window(R"("hideOnForegroundLost": true)"));
  Assets.WriteScreen("B", Window());
  Assets.WriteScreen("C", Popup());
  // A covered window is switched off through its canvas and not closed; without a canvas it counts
  // as seen.
  const auto isSeen = [this] {
    const auto* canvas = Frame->FindScreen("A")->GetObject().Get<Engine::Canvas>();
    return !canvas || canvas->IsOn();
  };
  Frame->OpenWindow("A");
  Frame->OpenWindow("C");
  EXPECT_TRUE(isSeen());
  Take();
  Frame->OpenWindow("B");
  EXPECT_FALSE(isSeen());
  Frame->CloseWindow("B");
  EXPECT_TRUE(isSeen());
  // Coming back to the front is not an opening, so On_UIOpen must not run again.
  EXPECT_THAT(Take(), testing::Not(testing::Contains("A opens")));
}

TEST_F(ScreensTest, PanelsAreSortedByPriority) {
  for (const char* name : {"Low", "Middle", "High"}) Assets.WriteScreen(name, R"({"type": "TestPanel"})");
  const auto show = [this](const char* name, int priority) {
    const auto properties = std::make_shared<PanelProperties>();
    properties->priority = priority;
    Frame->ShowPanel(name, properties);
  };
  // Shown out of order on purpose: the child order must come from the priority, lowest first.
  show("High", 2);
  show("Low", 0);
  show("Middle", 1);
  std::vector<std::string> names;
  for (int i = 0; i < Frame->panelLayer->ChildCount(); ++i) names.push_back(Frame->panelLayer->Child(i).Name());
  EXPECT_THAT(names, ElementsAre("Low", "Middle", "High"));
  Frame->HidePanel("Low");
  EXPECT_FALSE(IsOpen("Low"));
}

TEST_F(ScreensTest, TouchesReachTheUppermostPopupOnly) {
  const std::string button = R"("children": [{"name": "button", "rect": {"left": 100, "bottom": 100, "width": 200,
    "height": 200}, "components": [{"type": "Image"}, {"type": "GenericButton"}]}])";
  Assets.WriteScreen("Below", Window(), button);
  Assets.WriteScreen("Popup", Popup(R"(, "closeOnBackgroundClick": true)"));
  Assets.WriteScreen("Free", Popup(), R"("children": [{"template": "Free button"}])");
  Assets.Write("templates/Free button.json",
               R"({"rect": {"left": 100, "bottom": 100, "width": 200, "height": 200}, "components": [{"type": "Image"},
               {"type": "GenericButton"}, {"type": "Canvas", "fields": {"overridesSorting": true, "order": 5}}]})");
  std::vector<std::string> clicks;
  GenericButton::OnGenericButtonClicked.Add(Frame.Get(), [&](const std::string& id) { clicks.push_back(id); });
  const Engine::Vec2 corner(102, 102), middle(200, 200);  // the pressed button shrinks but is still hit

  Frame->OpenWindow("Below");
  Tap(corner);
  EXPECT_EQ(clicks.size(), 1);
  Frame->OpenWindow("Popup");
  // The popup catches this tap although the button lies right under it, and closes because its
  // background was hit.
  Tap(middle);
  EXPECT_EQ(clicks.size(), 1);
  EXPECT_FALSE(IsOpen("Popup"));

  std::vector<bool> free;
  // The flag of this signal is true when input is free, so a block and an unblock give false, then
  // true.
  Signals::Get<UIFrameInputBlocked>().AddListener(Frame.Get(), [&](bool isFree) { free.push_back(isFree); });
  // The block holds back the window's button. The one in Free has a canvas with a sorting order of
  // its own and still gets its tap, so the count goes from 1 to 2 during the block.
  Frame->OnRequestScreenBlock();
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
  Tap(middle);
  EXPECT_EQ(clicks.size(), 1);
  Frame->OpenWindow("Free");
  Tap(middle);
  EXPECT_EQ(clicks.size(), 2);
  Frame->CloseWindow("Free");
  Frame->OnRequestScreenUnblock();
  Tap(middle);
  EXPECT_EQ(clicks.size(), 3);
  EXPECT_THAT(free, ElementsAre(false, true));
}

TEST_F(ScreensTest, BoardAndUIPositionsConvertThroughTheScreen) {
  Engine::Camera& board = Object::New("board").Add<Engine::Camera>();
  board.size = 20;
  board.GetTransform().SetPosition({3, 4, -10});
  UIFrameHelper::BoardCamera = board;
  const Vec3 cell(5, 7);
  // Takes a board cell to the UI and checks it two ways: it must land on the screen point where
  // the board camera sees the cell, and that point must lead back to the cell. The way back
  // compares x and y and leaves z out.
  const Vec3 seen = UIFrameHelper::GetWorldToUIPosition(cell);
  const Vec2 screen = UIFrameHelper::GetWorldToScreenPointUICamera(seen);
  EXPECT_LT(Engine::Distance(screen, board.WorldToScreen(cell)), 0.01f);
  EXPECT_LT(Engine::Distance(Vec2(UIFrameHelper::GetUIToWorldPosition(screen)), Vec2(cell)), 0.01f);
  EXPECT_NEAR(seen.z, Frame->MainCanvas().GetRect().Position().z, 0.01f);
}

TEST_F(ScreensTest, ImmediateAndQueuedScreensAreCreatedDuringLoading) {
  Assets.WriteScreen("one/Now", Window(), R"("creation": "Immediate")");
  Assets.WriteScreen("one/First", Window(), R"("creation": "Queued")");
  Assets.WriteScreen("other/Last", Window(), R"("creation": "Queued")");
  // Asks for no early creation, so it is not built during loading. Part does ask for it but lies
  // in a parts folder, and is skipped as well.
  Assets.WriteScreen("other/OnDemand", Window());
  Assets.WriteScreen("other/parts/Part", Window(), R"("creation": "Immediate")");
  UISettings().CreateUIInstance(true, Action<>(Frame.Get(), [] { heard.push_back("ready"); }));
  // Now exists as soon as the call returns; the queued screens follow in later steps, and the
  // callback comes last.
  EXPECT_THAT(Take(), ElementsAre("Now listens"));
  for (int i = 0; i < 4; ++i) World->Step(0.02f);
  EXPECT_THAT(Take(), ElementsAre("First listens", "Last listens", "ready"));
}

}  // namespace
