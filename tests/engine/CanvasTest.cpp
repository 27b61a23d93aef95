/*
 * Checks the canvas as a whole: how its size follows the window and camera, when graphics rebuild
 * their meshes, and that idle frames allocate no memory. Drawing::Collect is what the last two
 * tests observe, since collecting the items to draw also builds meshes that are out of date.
 * World->Step is needed where the canvas has to follow a moved camera or run its layouts.
 */
#include "CanvasScene.h"
#include "engine/canvas/Stack.h"
#include "engine/draw/Drawing.h"
#include "support/Allocations.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

class CanvasTest : public EngineTest {};

TEST_F(CanvasTest, FillsItsCamerasViewAtEveryAspectRatio) {
  CanvasScene scene;
  struct Case {
    Vec2Int Window;
    float Height;
  };
  // The width stays 1080 and the height follows the window, as in 1080 * 2000 / 800 = 2700. The
  // landscape window would give about 608 but gets 1920, the height of a 9:16 window.
  for (const Case& c : {Case{{1080, 2338}, 2338}, {{540, 960}, 1920}, {{1920, 1080}, 1920}, {{800, 2000}, 2700}}) {
    Screen::Current().SetWindow(c.Window);
    EXPECT_EQ(scene.Main.Width(), 1080);
    EXPECT_FLOAT_EQ(scene.Main.Height(), c.Height);
    const Rect seen = scene.Eye.Bounds(), filled = scene.Main.GetRect().WorldBounds();
    EXPECT_LT(Distance(seen.Min(), filled.Min()), 1e-3f);
    EXPECT_LT(Distance(seen.Max(), filled.Max()), 1e-3f);
    // The camera is at z = -10, so the canvas lies 100 units in front of it.
    EXPECT_NEAR(scene.Main.GetTransform().Position().z, 90, 1e-3f);
  }
  // The canvas follows a moving camera.
  scene.Eye.GetTransform().SetPosition({1, 2, -10});
  World->Step(0);
  // The upper right corner of the screen must map to half the canvas size, as local coordinates
  // start at the middle.
  EXPECT_LT(Distance(Vec2(scene.Main.GetTransform().Position()), Vec2(1, 2)), 1e-4f);
  EXPECT_LT(Distance(scene.Main.GetRect().ScreenToLocal(Screen::Current().Size()), scene.Main.GetRect().Size() / 2),
            0.01f);
}

TEST_F(CanvasTest, RebuildsMeshesOnlyWhenDirtyAndDrawsNothingWhileOff) {
  struct Counting : Image {
    int Built = 0;
    void BuildMesh(Mesh& mesh) override {
      ++Built;
      Image::BuildMesh(mesh);
    }
  };
  CanvasScene scene;
  Canvas& page = scene.Add<Canvas>("page", {0, 0, 1080, 2000});
  Counting& image = scene.Add<Counting>("image", {0, 0, 100, 100}, &page.GetObject());
  // No frame is stepped, so any rebuild counted below happens during Collect itself.
  const auto drawn = [] { return Drawing::Current().Collect().ItemCount(); };
  // The cases depend on their order, each starting from the state the previous one left. A width
  // set while the page is off builds nothing at first and is caught up when the page is on again.
  // Colour and place change without a rebuild, unlike size and other fields.
  const struct {
    const char* What;
    std::function<void()> Change;
    int Built, Drawn;
  } cases[] = {
      {"first", [] {}, 1, 1},
      {"nothing", [] {}, 0, 1},
      {"colour",
       [&] {
         image.color = {1, 0, 0, 0.5f};
       },
       0, 1},
      {"place", [&] { image.GetRect().SetAnchoredX(3); }, 0, 1},
      {"field", [&] { image.fillAngle = 3; }, 1, 1},
      {"size", [&] { image.GetRect().SetWidth(7); }, 1, 1},
      {"mark", [&] { image.MarkForRedraw(); }, 1, 1},
      {"page off", [&] { page.SetOn(false); }, 0, 0},
      {"laid out while off", [&] { image.GetRect().SetWidth(8); }, 0, 0},
      {"page on", [&] { page.SetOn(true); }, 1, 1},
      {"lifted out", [&] { page.SetOverridesSorting(true); }, 0, 1},
      {"invisible", [&] { image.SetAlpha(0); }, 0, 0},
  };
  for (const auto& c : cases) {
    image.Built = 0;
    c.Change();
    EXPECT_EQ(drawn(), c.Drawn) << c.What;
    EXPECT_EQ(image.Built, c.Built) << c.What;
  }
}

TEST_F(CanvasTest, AnIdleFrameAllocatesNothing) {
  CanvasScene scene;
  Object& list = scene.Add("list", {0, 0, 1000, 1000}).GetObject();
  list.Add<Stack>();
  for (int i = 0; i < 50; ++i) Object::New("row", &list).Add<Image>();
  const auto pass = [this] {
    World->Step(0.02f);
    Drawing::Current().Collect();
  };
  // The first passes may allocate while layouts run and buffers grow; counting starts after them.
  for (int i = 0; i < 3; ++i) pass();
  const Allocations quiet;
  for (int i = 0; i < 10; ++i) pass();
  // Read before the expectation, so that allocations made by the test macro are not counted.
  const int count = quiet.Count();
  EXPECT_EQ(count, 0);
}

}  // namespace
