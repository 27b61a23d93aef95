/*
 * Drives scroll views with finger positions, one per frame, and checks velocity, inertia,
 * spring-back, events and which of two nested views gets a drag. The fixture's view is 1000 high
 * with content of 3000, so it scrolls over 2000 units. A vertical position of 1 is the top, where
 * AnchoredY is 0, and 0 is the bottom, where it is 2000. The window has the size of the canvas, so
 * finger distances equal canvas distances.
 */
#include "CanvasScene.h"
#include "engine/canvas/ScrollView.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

class CanvasScrollTest : public EngineTest {
 protected:
  void SetUp() override {
    Scene.emplace();
    View = &AddView("list", {0, 0, 400, 1000}, {400, 3000});
  }
  // Adds a scroll view whose content is anchored at the upper left.
  ScrollView& AddView(const char* name, Rect place, Vec2 size, Object* parent = nullptr) {
    ScrollView& view = Scene->Add(name, place, parent).GetObject().Add<ScrollView>();
    Object& content = Object::New("content", &view.GetObject());
    // With anchor and pivot both at the upper left, AnchoredY is the distance scrolled down from
    // the top.
    content.GetRect().SetAnchor({0, 1});
    content.GetRect().SetPivot({0, 1});
    content.GetRect().SetSize(size);
    view.content = content;
    World->Step(0);
    return view;
  }
  // The positions of a finger that moves at constant speed; each step takes 0.02 s.
  static std::vector<Vec2> Line(Vec2 from, Vec2 step, int count) {
    std::vector<Vec2> places;
    // Includes both ends, so count steps give count + 1 places.
    for (int i = 0; i <= count; ++i) places.push_back(from + step * static_cast<float>(i));
    return places;
  }

  std::optional<CanvasScene> Scene;
  ScrollView* View = nullptr;
};

TEST_F(CanvasScrollTest, ReportsTheVelocityOfTheFingerAtRelease) {
  std::vector<float> reported;
  float before = 0;
  // Inertia starts after the release, so speed and starting point are recorded inside the event.
  View->DragEnded.Add(View, [&] {
    reported.push_back(View->Velocity().y);
    before = View->Content().AnchoredY();
  });
  // 14 units in 0.02 s make 700 units per second.
  Scene->Swipe(*World, Line({200, 300}, {0, 14}, 10));
  ASSERT_EQ(reported.size(), 1u);
  EXPECT_NEAR(reported[0], 700, 0.5f);
  // The divisor 2.0025 is -ln(0.135), which gives about 350 units. After five seconds almost no
  // speed is left, and the velocity is expected to be exactly zero by then.
  World->Run(5);
  // v / -ln(rate) is the total distance that inertia covers.
  EXPECT_NEAR(View->Content().AnchoredY() - before, 700 / 2.0025f, 2);
  EXPECT_EQ(View->Velocity(), Vec2());

  std::vector<Vec2> halting = Line({200, 300}, {0, 14}, 10);
  // Six more frames without movement before the release bring the velocity down to zero, so no
  // inertia follows.
  halting.insert(halting.end(), 6, halting.back());
  Scene->Swipe(*World, halting);
  EXPECT_EQ(reported.back(), 0);
  // A handler may cancel inertia: the velocity it sets must last beyond the release. The earlier
  // handler stays registered too.
  View->DragEnded.Add(View, [&] { View->SetVelocity({}); });
  Scene->Swipe(*World, Line({200, 300}, {0, 14}, 10));
  const float rest = View->Content().AnchoredY();
  World->Run(1);
  EXPECT_EQ(View->Content().AnchoredY(), rest);
}

TEST_F(CanvasScrollTest, SpringsBackAfterADragPastTheEnd) {
  std::vector<float> positions;
  View->Scrolled.Add(View, [&](Vec2 position) { positions.push_back(position.y); });
  Touches& touches = Touches::Current();
  touches.Press({200, 800});
  World->Step(0.02f);
  for (const float y : {700, 600, 300}) {
    touches.Move({200, y});
    World->Step(0.02f);
  }
  // The finger moved 500 units past the end, but the content must lag behind. Positions of 1.05
  // and 1.2 stand for 100 and 400 units of the 2000.
  EXPECT_GT(View->VerticalPosition(), 1.05f);
  EXPECT_LT(View->VerticalPosition(), 1.2f);
  EXPECT_GT(View->Content().AnchoredY(), -400);
  touches.Release({200, 300});
  World->Run(1);
  EXPECT_NEAR(View->Content().AnchoredY(), 0, 1e-3f);
  EXPECT_FLOAT_EQ(positions.back(), 1);
  // Once the content is back at rest, no further Scrolled events may arrive.
  const std::size_t count = positions.size();
  World->Run(1);
  EXPECT_EQ(positions.size(), count);

  // Without elasticity, a drag of 8 * 50 units past the top leaves the position at exactly 1.
  View->isElastic = false;
  Scene->Swipe(*World, Line({200, 800}, {0, -50}, 8));
  EXPECT_EQ(View->VerticalPosition(), 1);
}

TEST_F(CanvasScrollTest, ScrollingFromCodeRaisesScrolled) {
  std::vector<float> positions;
  View->Scrolled.Add(View, [&](Vec2 position) { positions.push_back(position.y); });
  struct Case {
    float Position, Anchored;
  };
  // The anchored value is (1 - Position) * 2000, so 0.25 gives 1500.
  for (const Case& c : {Case{0, 2000}, {1, 0}, {0.25f, 1500}}) {
    View->SetVerticalPosition(c.Position);
    EXPECT_FLOAT_EQ(View->Content().AnchoredY(), c.Anchored);
    EXPECT_FLOAT_EQ(View->VerticalPosition(), c.Position);
    World->Step(0.02f);
    EXPECT_FLOAT_EQ(positions.back(), c.Position);
  }
  // Moving the content directly is noticed in the next frame: 1 - 1000 / 2000 = 0.5. The full list
  // also shows that each change was reported once.
  View->Content().SetAnchoredY(1000);
  World->Step(0.02f);
  EXPECT_EQ(positions, (std::vector<float>{0, 1, 0.25f, 0.5f}));
  // A disabled view ignores touches, but code can still scroll it.
  View->SetOn(false);
  Scene->Swipe(*World, Line({200, 300}, {0, 14}, 10));
  EXPECT_EQ(View->VerticalPosition(), 0.5f);
  // No frame runs before the check, so Scrolled must be raised within this call.
  View->SetVerticalPosition(1);
  EXPECT_EQ(positions.back(), 1);
}

TEST_F(CanvasScrollTest, ACrossAxisDragGoesToTheOuterView) {
  ScrollView& pager = AddView("pager", {500, 0, 500, 1000}, {2000, 1000});
  pager.isHorizontal = true;
  pager.isVertical = false;
  // The list covers the pager's first page, so it is the one under the finger and has to hand on
  // sideways drags.
  ScrollView& list = AddView("inner", {500, 0, 500, 1000}, {500, 3000}, &pager.Content().GetObject());
  Scene->Swipe(*World, Line({900, 500}, {-20, 3}, 10));
  EXPECT_LT(pager.Content().AnchoredX(), -150);
  EXPECT_EQ(list.Content().AnchoredY(), 0);
  // Ends the pager's remaining motion, so that the comparison with page below can be exact.
  pager.Stop();
  const float page = pager.Content().AnchoredX();
  Scene->Swipe(*World, Line({700, 300}, {3, 20}, 10));
  EXPECT_GT(list.Content().AnchoredY(), 150);
  EXPECT_EQ(pager.Content().AnchoredX(), page);
}

TEST_F(CanvasScrollTest, ATapDoesNotBlockSpringBackOrInertia) {
  Scene->Swipe(*World, {{200, 800}, {200, 700}, {200, 300}});
  // Touches the view while it is still springing back; the movement must go on after the finger
  // lifts.
  Scene->Tap(*World, {200, 500});
  World->Run(1);
  EXPECT_FLOAT_EQ(View->VerticalPosition(), 1);
  View->SetVelocity({0, 700});
  World->Run(5);
  EXPECT_NEAR(View->Content().AnchoredY(), 700 / 2.0025f, 2);
}

TEST_F(CanvasScrollTest, AFlickThatIsPassedOnMayEndInTheFrameItBegins) {
  ScrollView& pager = AddView("pager", {500, 0, 500, 1000}, {2000, 1000});
  pager.isHorizontal = true;
  AddView("inner", {500, 0, 500, 1000}, {500, 3000}, &pager.Content().GetObject());
  int ended = 0;
  pager.DragEnded.Add(&pager, [&] { ++ended; });
  // Press and release arrive with no frame between them, so the drag begins and ends in a single
  // update. The outer view must still report one end.
  Touches::Current().Press({900, 500});
  Touches::Current().Release({700, 500});
  World->Run(0.1);
  EXPECT_EQ(ended, 1);
}

}  // namespace
