/*
 * Follows tutorials as a player would: it finds the open one, waits, checks its text and makes the
 * gesture that the screen asks for. Obey ties this together. OpenTutorial names the screen,
 * ExpectTextBoxIsClear examines the bubble, and the first pointer found active decides between
 * dragging, tapping and pressing a button. The answers come from the live screens, so they can
 * change with every step of World. Pictures are written only when KNOTWELL_LOOK names a folder.
 */
#include "support/TutorialTest.h"

#include <cstdio>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/level/LevelManager.h"
#include "engine/canvas/CutOut.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Screen.h"
#include "engine/input/Script.h"
#include "engine/input/Seen.h"
#include "engine/input/Touches.h"
#include "engine/text/Terms.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialPopupProperties.h"
#include "guidance/tutorials/TutorialProperties.h"
#include "guidance/tutorials/screens/TutorialBubble.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "support/PictureTest.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

// The task popup is a tutorial step while its arrow asks for the first task.
constexpr const char *TaskPopup = "MetaSceneTaskPopup", *TaskArrow = "popup/content/arrow";

// Gives null for a part that is missing or switched off. The screen itself must exist, as it is
// dereferenced, so check IsOpen first.
Object* ActivePart(const std::string& screenId, const char* path) {
  Object* part = UIFrameHelper::UIFrame->FindScreen(screenId)->GetObject().Find(path);
  return part && part->IsActive() ? part : nullptr;
}

Vec2 ScreenPointOf(const Object& object) {
  return UIFrameHelper::GetWorldToScreenPointUICamera(object.GetTransform().Position());
}

// A button of the home page that has the arrow of the open tutorial beside it.
const Object* PointedButton() {
  const auto* popup = dynamic_cast<const AWindowController<TutorialPopupProperties>*>(
      UIFrameHelper::UIFrame->FindScreen("TutorialPopup"));
  // Null when the tutorial names no such button, which sends Obey on to its next case.
  return popup && popup->IsVisible() ? popup->Properties().arrowCustomParent.Get() : nullptr;
}

}  // namespace

TutorialTest::TutorialTest() {
  // The flag is static and outlives a test, so each fixture switches the tutorials on again.
  TutorialManager::AreTutorialsDisabled = false;
  SetWindow({1080, 1920});
}

TutorialManager& TutorialTest::Tutorials() { return *TutorialManager::Instance(); }

void TutorialTest::SetWindow(Vec2Int pixels) {
  if (!std::getenv("KNOTWELL_LOOK")) return Engine::Screen::Current().SetWindow(pixels);
  // A third of the wanted size by default: 1080 x 1920 becomes 360 x 640. KNOTWELL_LOOK_SIZE
  // replaces it, for example with 540x960.
  Vec2Int size{pixels.x / 3, pixels.y / 3};
  if (const char* wanted = std::getenv("KNOTWELL_LOOK_SIZE")) std::sscanf(wanted, "%dx%d", &size.x, &size.y);
  PictureTest::Window().SetSize(size);
  PictureTest::Window().Measure();
  Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
}

int TutorialTest::MovesLeft() { return LevelManager::Instance()->CurrentLevel()->RemainingMoveCount(); }

std::string TutorialTest::OpenTutorial() {
  // The propeller's popup is open but empty while the meter fills.
  if (IsOpen("PropellerTutorialPopup") && !Sentence().empty()) return "PropellerTutorialPopup";
  // The order is a ranking: when several of these are open, the first in the list is returned.
  for (const char* id :
       {"ForcedMechanicsTutorialPopup", "SuperPowerTutorialPopup", "LevelElement", "TargetPanelTutorialPopup",
        "MovePanelTutorialPopup", "BonusLevelTutorialPopup", "TutorialPopup", "BoosterUnlockTutorialPopup",
        "WinStreakUnlockTutorialPopup_New", "TeamUnlockedTutorialPopup", "ConnectItemsGameModeTutorialPopup"})
    if (IsOpen(id)) return id;
  // The task popup counts only while the first task is due and its arrow shows. IsOpen stands
  // before ActivePart because that needs an existing screen.
  const bool isTaskDue =
      MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType() == MetaSceneLandingStepType::ForceBuyMetaStep1;
  return isTaskDue && IsOpen(TaskPopup) && ActivePart(TaskPopup, TaskArrow) ? TaskPopup : "";
}

// The propeller popup's own text takes precedence over the bubble. OpenTutorial calls this method,
// so calling OpenTutorial from here would never end.
std::string TutorialTest::Sentence() {
  const Engine::Label* label = TutorialBubble::Shown() ? TutorialBubble::Shown()->label.Get() : nullptr;
  if (const Object* text =
          IsOpen("PropellerTutorialPopup") ? ActivePart("PropellerTutorialPopup", "information/panel/text") : nullptr)
    label = text->Get<Engine::Label>();
  if (!label) return {};
  return label->term.empty() ? label->text : Engine::Terms::Current().Text(label->term);
}

bool TutorialTest::WaitForTutorial(const std::string& screenId) {
  return World->RunUntil([&] { return OpenTutorial() == screenId; }, 20);
}

void TutorialTest::TapScreen(Vec2 point) {
  // Screen points count from the bottom but the tap command from the top: at a height of 1920, a y
  // of 1700 becomes 220.
  Do(Format("tap {} {}", point.x, Engine::Screen::Current().Height() - point.y));
}

void TutorialTest::TapCell(Vec2Int cell) { AutoPlayer(*World).Tap(cell); }

void TutorialTest::DrawCells(const std::vector<Vec2Int>& cells) { AutoPlayer(*World).Draw(cells); }

void TutorialTest::Obey() {
  const std::string id = OpenTutorial();
  ASSERT_FALSE(id.empty());
  SCOPED_TRACE(id + ": " + Sentence());
  World->Run(1.8);  // reading; by then every text can be tapped away
  // The gestures below look for parts of this screen, so it must not have given way to another
  // during the wait.
  ASSERT_EQ(OpenTutorial(), id);
  ExpectTextBoxIsClear();
  Look();

  // The cases run from the most specific sign to none. A drag hand is first recorded for one whole
  // press and then replayed with one point per frame, which keeps the hand's pace.
  if (const Object* finger = ActivePart(id, "drag/finger")) {
    const std::vector<Vec2> path = WatchHand(*finger);
    ASSERT_FALSE(path.empty());
    Engine::Touches& touches = Engine::Touches::Current();
    touches.Press(path.front());
    for (const Vec2 point : path) {
      World->Step(Engine::Script::Frame);
      touches.Move(point);
    }
    touches.Release(path.back());
    World->Step(Engine::Script::Frame);
  } else if (const Object* hand = ActivePart(id, "tap")) {
    TapScreen(ScreenPointOf(*hand));
  } else if (const Object* arrow = ActivePart(id, ActivePart(id, "top/arrow") ? "top/arrow" : "arrow")) {
    // The target lies 190 units behind the arrow's up direction: an upright arrow at (540, 1000)
    // leads to a tap at (540, 810).
    TapScreen(ScreenPointOf(*arrow) - Vec2(arrow->GetTransform().Up()) * 190);
  } else if (const Object* button = PointedButton()) {
    TapScreen(ScreenPointOf(*button));
  } else if (id == TaskPopup) {
    // Here the target is above the arrow: an arrow at (500, 600) gives a tap at (500, 760).
    TapScreen(ScreenPointOf(*ActivePart(id, TaskArrow)) + Vec2(0, 160));
  } else if (id == "ConnectItemsGameModeTutorialPopup") {
    Do("tap ConnectItemsGameModeTutorialPopup/confirm");
  } else if (ActivePart(id, "information")) {
    Do("tap PropellerTutorialPopup/continue");
  } else {
    // Nothing is pointed at, so a tap in the middle of the screen has to do.
    TapScreen(Engine::Screen::Current().Size() / 2);
  }
}

// The positions of the fingertip during one whole press of the hand.
std::vector<Vec2> TutorialTest::WatchHand(const Object& finger) {
  // The finger shrinks while it presses, so its scale tells the two states apart.
  const auto isPressed = [&finger] { return finger.GetTransform().LocalScale().x < 0.76f; };
  // Waits for the hand to lift first; otherwise the recording could begin in the middle of a press
  // and miss the start of the path.
  World->RunUntil([&] { return !isPressed(); }, 10);
  World->RunUntil(isPressed, 10);
  std::vector<Vec2> path;
  // The cap ends the loop if the hand never lifts. If no press came in time, the path stays empty,
  // and Obey fails on that.
  for (; isPressed() && path.size() < 1000; World->Step(Engine::Script::Frame)) path.push_back(ScreenPointOf(finger));
  return path;
}

void TutorialTest::ExpectTextBoxIsClear() const {
  const TutorialBubble* bubble = TutorialBubble::Shown();
  if (!bubble) return;
  EXPECT_LE(bubble->label->Lines().size(), 2u);
  EXPECT_THAT(Sentence(), testing::Not(testing::HasSubstr("{")));
  const Rect box = bubble->AreaOf(bubble->GetObject());
  // The areas are measured from the screen's centre: at 1080 x 1920 the box must lie between -540
  // and 540 across and between -960 and 960 in height.
  const Vec2 half = Engine::Screen::Current().Size() / 2;
  EXPECT_TRUE(box.x >= -half.x && box.y >= -half.y && box.Max().x <= half.x && box.Max().y <= half.y);

  // Needs an open tutorial, since the screen found by this id is dereferenced; Obey has made sure
  // of it.
  const std::string id = OpenTutorial();
  UIScreen& popup = *UIFrameHelper::UIFrame->FindScreen(id);
  // Gathers what the text must leave visible: the holes in the popup's and the highlighter's
  // dimming, the tapping hand and the cells of an explained element.
  std::vector<Rect> subjects;
  for (const auto* hole : popup.GetObject().GetAllInChildren<Engine::CutOut>())
    subjects.push_back(bubble->AreaOf(hole->GetObject()));
  if (const Object* hand = ActivePart(id, "tap")) subjects.push_back(bubble->AreaOf(*hand));
  if (IsOpen("HighlighterPanel"))
    for (const auto* hole :
         UIFrameHelper::UIFrame->FindScreen("HighlighterPanel")->GetObject().GetAllInChildren<Engine::CutOut>())
      subjects.push_back(bubble->AreaOf(hole->GetObject()));
  // The cast succeeds only for popups that explain level elements. Their cells are left out when
  // the part "full" is active.
  if (const auto* element = dynamic_cast<AWindowController<LevelElementProperties>*>(&popup);
      element && !ActivePart(id, "full"))
    for (const Rect& area : bubble->AreasOfCells(element->Properties().ElementLocations)) subjects.push_back(area);
  for (const Rect& subject : subjects) EXPECT_FALSE(Engine::Overlap(box, subject)) << "the text covers its subject";
}

void TutorialTest::Look() {
  const char* folder = std::getenv("KNOTWELL_LOOK");
  if (!folder) return;
  std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
  // Names of parameterized tests contain slashes, which would be taken for folders.
  std::replace(test.begin(), test.end(), '/', '-');
  // Counting from 100 keeps the numbers at three digits, so the files of a test sort in the order
  // they were taken.
  Engine::Drawing::Current().Shoot().Write(Format("{}/{}-{}.png", folder, test, 100 + _pictureCount++));
}
