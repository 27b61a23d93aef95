/*
 * Sends taps, swipes and typing through a canvas and checks which objects react and in what order.
 * Small handler components write one line per event, the object's name and what happened, into a
 * shared list. Tap and Swipe play a whole gesture and then take those lines out, so an expectation
 * sees just its own gesture. Tests that use Touches or Keyboard directly step the world
 * themselves, because input takes effect in a step. A rect is x, y, width and height.
 */
#include "CanvasScene.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CutOut.h"
#include "engine/canvas/RectMask.h"
#include "engine/canvas/TextField.h"
#include "engine/canvas/Toggle.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Outlives a single test, and some tests leave lines in it, which is why SetUp empties it.
std::vector<std::string> touchCalls;
void Say(const Component& who, const char* what) { touchCalls.push_back(who.GetObject().Name() + " " + what); }

class Presses : public Component, public PressHandler {
  void OnPointerDown(PointerEvent&) override { Say(*this, "down"); }
  void OnPointerUp(PointerEvent&) override { Say(*this, "up"); }
};
class Clicks : public Component, public ClickHandler {
  void OnPointerClick(PointerEvent&) override { Say(*this, "click"); }
};
class Drags : public Component, public DragHandler {
  void OnBeginDrag(PointerEvent&) override { Say(*this, "begins"); }
  void OnDrag(PointerEvent&) override { Say(*this, "drags"); }
  void OnEndDrag(PointerEvent&) override { Say(*this, "ends"); }
};

class CanvasTouchTest : public EngineTest {
 protected:
  void SetUp() override {
    touchCalls.clear();
    Scene.emplace();
  }
  std::vector<std::string> Tap(Vec2 place) {
    Scene->Tap(*World, place);
    return std::exchange(touchCalls, {});
  }
  std::vector<std::string> Swipe(const std::vector<Vec2>& places) {
    Scene->Swipe(*World, places);
    return std::exchange(touchCalls, {});
  }
  Clicks& AddButton(const char* name, Rect place, Object* parent = nullptr) {
    return Scene->Add(name, place, parent).GetObject().Add<Clicks>();
  }

  std::optional<CanvasScene> Scene;
};

TEST_F(CanvasTouchTest, EventsGoToTheTopmostTargetAndBubbleUp) {
  Object& panel = Scene->Add("panel", {0, 0, 500, 500}).GetObject();
  panel.Add<Drags>();
  panel.Add<Presses>();
  Object& low = AddButton("low", {100, 100, 200, 200}, &panel).GetObject();
  low.Add<Presses>();
  Object& high = AddButton("high", {200, 200, 200, 200}, &panel).GetObject();
  Image& icon = Scene->Add("icon", {220, 220, 20, 20}, &high);

  EXPECT_THAT(Tap({150, 150}), ElementsAre("low down", "low up", "low click"));
  // The point lies in low, high and icon, and icon is on top. Icon handles nothing, so each kind
  // of event looks upwards for its own handler: the click stops at high, while the press passes
  // high and reaches panel.
  EXPECT_THAT(Tap({230, 230}), ElementsAre("panel down", "panel up", "high click"));
  EXPECT_THAT(Tap({450, 450}), ElementsAre("panel down", "panel up"));
  EXPECT_THAT(Tap({600, 600}), IsEmpty());

  // A drag or a release elsewhere is no click, but a movement below the drag threshold is.
  EXPECT_THAT(Swipe({{150, 150}, {165, 150}}), ElementsAre("low down", "low up", "low click"));
  // Moving by 30 begins a drag, where 15 did not. As panel takes the drag, low gets its up at
  // once, before the first drag event, and no click follows although the finger returns to its
  // start.
  EXPECT_THAT(Swipe({{150, 150}, {120, 150}, {150, 150}}),
              ElementsAre("low down", "panel begins", "low up", "panel drags", "panel drags", "panel ends"));
  panel.Get<Drags>()->SetOn(false);
  EXPECT_THAT(Swipe({{150, 150}, {350, 350}}), ElementsAre("low down", "low up"));
  // The point (120, 150) is still inside low, so the distance alone rules out the click, even
  // without an active drag handler.
  EXPECT_THAT(Swipe({{150, 150}, {120, 150}}), ElementsAre("low down", "low up"));

  low.SetLastSibling();
  EXPECT_THAT(Tap({230, 230}), ElementsAre("low down", "low up", "low click"));
  low.Get<Image>()->isTouchTarget = false;
  icon.GetObject().SetActive(false);
  EXPECT_THAT(Tap({230, 230}), ElementsAre("panel down", "panel up", "high click"));
  // An object that is destroyed during a touch gets no more events.
  Touches::Current().Press({230, 230});
  World->Step(0.02f);
  high.Destroy();
  // Lets the destruction take effect before the release. Panel holds the press and still gets its
  // up, but the click meant for high is gone.
  World->Step(0.02f);
  Touches::Current().Release({230, 230});
  World->Step(0.02f);
  EXPECT_THAT(std::exchange(touchCalls, {}), ElementsAre("panel down", "panel up"));
}

TEST_F(CanvasTouchTest, FollowsOneFingerButSetsIsOverInterfaceForAll) {
  AddButton("left", {0, 0, 100, 100});
  AddButton("right", {500, 0, 100, 100});
  Touches& touches = Touches::Current();
  touches.Press({50, 50}, 1);
  touches.Press({550, 50}, 2);
  touches.Press({300, 300}, 3);
  World->Step(0.02f);
  EXPECT_TRUE(touches.Find(1)->IsOverInterface);
  EXPECT_TRUE(touches.Find(2)->IsOverInterface);
  EXPECT_FALSE(touches.Find(3)->IsOverInterface);
  // Finger 1 went down first and is the one followed, so lifting finger 2 over right gives no
  // click.
  touches.Release({550, 50}, 2);
  World->Step(0.02f);
  touches.Release({50, 50}, 1);
  World->Step(0.02f);
  EXPECT_THAT(touchCalls, ElementsAre("left click"));
}

TEST_F(CanvasTouchTest, GroupsAndCanvasesControlWhichGraphicsTakeTouches) {
  Canvas& page = Scene->Add<Canvas>("page", {0, 0, 1080, 2000});
  Object& plain = AddButton("plain", {0, 0, 100, 100}, &page.GetObject()).GetObject();
  Object& lifted = AddButton("lifted", {200, 0, 100, 100}, &page.GetObject()).GetObject();
  Canvas& own = lifted.Add<Canvas>();
  own.SetOverridesSorting(true);
  Object& reward = AddButton("reward", {400, 0, 100, 100}, &page.GetObject()).GetObject();
  reward.Add<CanvasGroup>().ignoresOuterGroups = true;
  CanvasGroup& frame = Scene->Main.GetObject().Add<CanvasGroup>();

  // Taps the three buttons from left to right and joins the first letters of the answers. A button
  // that does not react adds no letter.
  const auto clicked = [this] {
    std::string all;
    for (const float x : {50, 250, 450})
      for (const std::string& line : Tap({x, 50})) all += line.substr(0, 1);
    return all;
  };
  EXPECT_EQ(clicked(), "plr");
  frame.takesTouches = false;
  // Reward escapes frame because its own group ignores outer groups, and lifted because a canvas
  // that overrides sorting is cut off from the groups above it.
  EXPECT_EQ(clicked(), "lr");
  page.takesTouches = false;
  // The flag of a canvas counts for the graphics that belong to it directly, plain and reward,
  // while lifted answers to its own canvas.
  EXPECT_EQ(clicked(), "l");
  own.takesTouches = false;
  EXPECT_EQ(clicked(), "");
  frame.takesTouches = page.takesTouches = own.takesTouches = true;
  page.SetOn(false);
  EXPECT_EQ(clicked(), "");
  page.SetOn(true);

  // A canvas with a higher order lies over later siblings.
  AddButton("cover", {0, 0, 1000, 1000});
  // Cover is a later sibling of page and hides plain and reward in both cases. Lifted alone moves,
  // below cover at -1 and above it at 5.
  own.order = -1;
  EXPECT_EQ(clicked(), "ccc");
  own.order = 5;
  EXPECT_EQ(clicked(), "clc");
  plain.SetActive(false);
}

TEST_F(CanvasTouchTest, ControlsReactOnlyWhileInteractable) {
  Button& button = Scene->Add("button", {0, 0, 100, 100}).GetObject().Add<Button>();
  Toggle& toggle = Scene->Add("toggle", {200, 0, 100, 100}).GetObject().Add<Toggle>();
  button.Clicked.Add(&button, [&] { Say(button, "clicked"); });
  toggle.Changed.Add(&toggle, [&](bool on) { Say(toggle, on ? "on" : "off"); });
  EXPECT_THAT(Tap({50, 50}), ElementsAre("button clicked"));
  EXPECT_THAT(Tap({250, 50}), ElementsAre("toggle on"));
  EXPECT_THAT(Tap({250, 50}), ElementsAre("toggle off"));
  CanvasGroup& group = Scene->Main.GetObject().Add<CanvasGroup>();
  group.interactable = false;
  EXPECT_THAT(Tap({50, 50}), IsEmpty());
  EXPECT_THAT(Tap({250, 50}), IsEmpty());
  // The overriding canvas frees the button from the group above it, but the button's own
  // interactable flag still counts, as the last tap shows.
  Canvas& lifted = button.GetObject().Add<Canvas>();
  lifted.SetOverridesSorting(true);
  EXPECT_THAT(Tap({50, 50}), ElementsAre("button clicked"));
  button.interactable = false;
  EXPECT_THAT(Tap({50, 50}), IsEmpty());
}

TEST_F(CanvasTouchTest, ATextFieldIsEditedWithTheKeyboard) {
  TextField& field = Scene->Add("field", {0, 0, 300, 100}).GetObject().Add<TextField>();
  field.label = Scene->Add<Label>("label", {0, 0, 300, 100}, &field.GetObject());
  field.hint = Object::New("hint", &field.GetObject());
  field.characterLimit = 5;
  field.SetText("ab");
  field.Changed.Add(&field, [&](const std::string& text) { Say(field, text.c_str()); });
  Keyboard& keyboard = Keyboard::Current();
  Tap({50, 50});
  ASSERT_TRUE(field.IsWriting());
  keyboard.Type("cdefg");
  World->Step(0.02f);
  EXPECT_EQ(field.Text(), "abcde");
  // Canceling puts back the text from before the editing and reports that as a change too, hence
  // the second line, "field ab".
  keyboard.Finish(KeyboardState::Canceled);
  World->Step(0.02f);
  EXPECT_FALSE(field.IsWriting());
  EXPECT_THAT(std::exchange(touchCalls, {}), ElementsAre("field abcde", "field ab"));

  Tap({50, 50});
  keyboard.Erase();
  keyboard.Erase();
  keyboard.Finish();
  World->Step(0.02f);
  EXPECT_EQ(field.Text(), "");
  EXPECT_EQ(field.label->text, "");
  EXPECT_TRUE(field.hint->IsActive());
  field.isReadOnly = true;
  Tap({50, 50});
  EXPECT_FALSE(keyboard.IsOpen());
}

TEST_F(CanvasTouchTest, MasksClipTouchesAndCutOutsLetThemThrough) {
  Object& window = Scene->Add("window", {0, 0, 300, 300}).GetObject();
  window.Add<RectMask>();
  // Row spans 200 to 400 both ways but window ends at 300, so (350, 350) is on row yet clipped
  // away until window grows to 500.
  AddButton("row", {200, 200, 200, 200}, &window);
  EXPECT_THAT(Tap({250, 250}), ElementsAre("row click"));
  EXPECT_THAT(Tap({350, 350}), IsEmpty());
  window.GetRect().SetSize({500, 500});
  EXPECT_THAT(Tap({350, 350}), ElementsAre("row click"));

  // A darkened screen with a hole over the row.
  Object& popup = AddButton("popup", {0, 0, 1080, 2000}).GetObject();
  CutOut& hole = Scene->Add("hole", {0, 0, 10, 10}, &popup).GetObject().Add<CutOut>();
  // Otherwise the hole's image would catch the touch, and the click would bubble up to popup
  // instead of passing through to the row.
  hole.GetObject().Get<Image>()->isTouchTarget = false;
  popup.Add<CutOutTouchFilter>().target = hole;
  EXPECT_THAT(Tap({250, 250}), ElementsAre("popup click"));
  hole.FitOnto(window.Child(0).GetRect());
  EXPECT_THAT(Tap({250, 250}), ElementsAre("row click"));
  EXPECT_THAT(Tap({150, 250}), ElementsAre("popup click"));
  // The hole itself may take the touch.
  hole.GetObject().Add<Clicks>();
  hole.GetObject().Get<Image>()->isTouchTarget = true;
  EXPECT_THAT(Tap({250, 250}), ElementsAre("hole click"));
}

TEST_F(CanvasTouchTest, HitTestingFollowsTheScale) {
  AddButton("below", {0, 0, 1080, 2000});
  Transform& badge = AddButton("badge", {400, 400, 200, 200}).GetTransform();
  struct Case {
    Vec3 Scale;
    const char *AtItsMiddle, *NearItsEdge;
  };
  // The badge spans 400 to 600 and scales about its middle. At half size it spans 450 to 550, so x
  // = 590 misses it. A z of zero alone changes nothing, but a zero in x leaves no area, and even
  // the middle goes to below.
  for (const Case& c : {Case{{1, 1, 1}, "badge click", "badge click"},
                        {{0.5f, 0.5f, 0}, "badge click", "below click"},
                        {{0, 1, 1}, "below click", "below click"},
                        {{0, 0, 0}, "below click", "below click"}}) {
    badge.SetLocalScale(c.Scale);
    EXPECT_THAT(Tap({500, 500}), ElementsAre(c.AtItsMiddle));
    EXPECT_THAT(Tap({590, 500}), ElementsAre(c.NearItsEdge));
  }
}

}  // namespace
