/*
 * Steps a world frame by frame and checks the touches, keys and wheel turns it reports. Input sent
 * between two steps stays queued and becomes visible in the next step, where the tests read it
 * back as a short string or through the button and key queries. The wheel case instead watches a
 * scroll view's content move.
 */
#include "CanvasScene.h"
#include "engine/canvas/ScrollView.h"
#include "engine/input/Touches.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

class TouchesTest : public EngineTest {
 protected:
  // The touches of the next frame: finger, phase, x.
  std::string Step() {
    World->Step(0.1f);
    std::string text;
    // Each touch prints as finger, phase letter and whole x, so 0B1 is finger 0 beginning at x 1.
    // The letter is picked by the phase's number, so BMSEC has to match the order of the enum.
    for (const Touch& touch : Input.All())
      text += std::to_string(touch.Finger) + "BMSEC"[static_cast<int>(touch.Phase)] +
              std::to_string(static_cast<int>(touch.Position.x)) + " ";
    return text;
  }
  Touches& Input = World->Get<Touches>();
};

TEST_F(TouchesTest, ATapWithinOneFrameBeginsInItAndEndsInTheNext) {
  Input.Press({1, 0});
  Input.Move({2, 0});
  Input.Release({3, 0});
  // This press waits until the first tap has reported its end: begin at 1, end at 3, then a new
  // begin at 4.
  Input.Press({4, 0});
  EXPECT_EQ(Step(), "0B1 ");
  EXPECT_TRUE(Input.IsButtonDown() && Input.IsButtonHeld() && !Input.IsButtonUp());
  EXPECT_EQ(Step(), "0E3 ");
  EXPECT_TRUE(!Input.IsButtonDown() && !Input.IsButtonHeld() && Input.IsButtonUp());
  EXPECT_EQ(Step(), "0B4 ");
  EXPECT_EQ(Step(), "0S4 ");
}

TEST_F(TouchesTest, FingersKeepTheirOrder) {
  Input.Press({1, 0}, 7);
  Input.Press({5, 0}, 3);
  EXPECT_EQ(Step(), "7B1 3B5 ");
  Input.Move({2, 0}, 7);
  Input.Move({9, 0}, 4);  // never went down
  EXPECT_EQ(Step(), "7M2 3S5 ");
  Input.Release({2, 0}, 7);
  EXPECT_EQ(Step(), "7E2 3S5 ");
  EXPECT_TRUE(Input.IsButtonUp());
  Input.CancelAll();
  EXPECT_EQ(Step(), "3C5 ");
  EXPECT_EQ(Step(), "");
  Input.Press({6, 0});
  Input.CancelAll();
  EXPECT_EQ(Step(), "0B6 ");
  EXPECT_EQ(Step(), "0C6 ");
  EXPECT_EQ(Step(), "");
}

TEST_F(TouchesTest, AKeyIsPressedForOneFrame) {
  Input.Press(Key::F9);
  EXPECT_FALSE(Input.WasPressed(Key::F9));
  Step();
  EXPECT_TRUE(Input.WasPressed(Key::F9));
  EXPECT_FALSE(Input.WasPressed(Key::Back));
  Step();
  EXPECT_FALSE(Input.WasPressed(Key::F9));
}

TEST_F(TouchesTest, TheWheelScrollsTheListUnderIt) {
  CanvasScene scene;
  Image& list = scene.Add("list", {0, 0, 500, 500});
  auto& view = list.GetObject().Add<ScrollView>();
  view.content = scene.Add("content", {0, -500, 500, 1000}, &list.GetObject()).GetObject();
  World->Step(0.1f);
  const auto height = [&] { return view.content->GetRect().AnchoredY(); };
  const float before = height();
  // x 800 lies outside the list, which spans 0 to 500, so the content stays.
  Input.Turn({800, 100}, {0, -1});
  World->Step(0.1f);
  EXPECT_EQ(height(), before);
  Input.Turn({100, 100}, {0, -1});
  World->Step(0.1f);
  EXPECT_EQ(height(), before + view.wheelStep);
}

}  // namespace
