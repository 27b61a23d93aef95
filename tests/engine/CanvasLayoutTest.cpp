/*
 * Checks how Stack, Grid and SizeToContent place and size the children of a panel. The fixture
 * makes a panel of 300 x 400 with children of 100 x 50, 60 x 70 and 80 x 30. Each test sets layout
 * fields and then calls Corners, which runs a frame so that the layout takes effect before it
 * reads the positions. Later steps within a test build on the state left by earlier ones.
 */
#include "CanvasScene.h"
#include "engine/canvas/Grid.h"
#include "engine/canvas/SizeToContent.h"
#include "engine/canvas/Stack.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

class CanvasLayoutTest : public EngineTest {
 protected:
  void SetUp() override {
    Scene.emplace();
    Panel = &Scene->Add("panel", {0, 0, 300, 400}).GetObject();
    // Local coordinates start at the pivot, so this makes Corners count from the panel's lower
    // left corner.
    Panel->GetRect().SetPivot({0, 0});
    for (const Vec2 size : {Vec2(100, 50), Vec2(60, 70), Vec2(80, 30)})
      Object::New("child", Panel).GetRect().SetSize(size);
  }
  // The lower left corners of the children within the panel.
  std::vector<Vec2> Corners() {
    // A step of zero seconds applies pending layouts without advancing time.
    World->Step(0);
    std::vector<Vec2> corners;
    for (int i = 0; i < Panel->ChildCount(); ++i)
      if (Panel->Child(i).IsActive())
        corners.push_back(Panel->GetRect().PointToLocal(Panel->Child(i).GetRect().WorldCorners()[0]));
    for (Vec2& c : corners) c = {std::round(c.x), std::round(c.y)};
    return corners;
  }

  std::optional<CanvasScene> Scene;
  Object* Panel = nullptr;
};

TEST_F(CanvasLayoutTest, Stacks) {
  Stack& stack = Panel->Add<Stack>();
  stack.spacing = 10;
  stack.padding = {4, 0, 0, 20};
  stack.alignment = {0, 1};
  // From the top: 400 - 20 - 50 = 330, then 330 - 10 - 70 = 250, then 250 - 10 - 30 = 210.
  EXPECT_THAT(Corners(), ElementsAre(Vec2(4, 330), Vec2(4, 250), Vec2(4, 210)));
  stack.alignment = {1, 0};
  stack.isReversed = true;  // grows from the bottom
  EXPECT_THAT(Corners(), ElementsAre(Vec2(200, 0), Vec2(240, 60), Vec2(220, 140)));
  stack.isVertical = false;
  stack.isReversed = false;
  stack.alignment = {0.5f, 0};
  // The row is 100 + 60 + 80 + 2 * 10 = 260 wide. The left padding of 4 leaves 296, so half of the
  // free 36 is added: 4 + 18 = 22.
  EXPECT_THAT(Corners(), ElementsAre(Vec2(22, 0), Vec2(132, 0), Vec2(202, 0)));

  // Any change to the children or the panel triggers a new layout.
  Panel->Child(0).SetActive(false);
  EXPECT_THAT(Corners(), ElementsAre(Vec2(77, 0), Vec2(147, 0)));
  Panel->Child(1).SetLastSibling();
  EXPECT_THAT(Corners(), ElementsAre(Vec2(77, 0), Vec2(167, 0)));
  // Child 1 is now the one of 80 x 30, because the line above moved its sibling to the end.
  Panel->Child(1).GetRect().SetWidth(100);
  EXPECT_THAT(Corners(), ElementsAre(Vec2(67, 0), Vec2(177, 0)));
  Panel->GetRect().SetWidth(400);
  EXPECT_THAT(Corners(), ElementsAre(Vec2(117, 0), Vec2(227, 0)));
}

TEST_F(CanvasLayoutTest, Grids) {
  Grid& grid = Panel->Add<Grid>();
  grid.cellSize = {100, 40};
  grid.spacing = {20, 10};
  grid.alignment = {0, 1};
  // Two cells and a gap take 220 of the 300 units and a third would need 340, so the last cell
  // wraps to a second row.
  EXPECT_THAT(Corners(), ElementsAre(Vec2(0, 360), Vec2(120, 360), Vec2(0, 310)));
  EXPECT_EQ(Panel->Child(2).GetRect().Size(), Vec2(100, 40));
  grid.columns = 1;
  grid.alignment = {0.5f, 0};
  EXPECT_THAT(Corners(), ElementsAre(Vec2(100, 100), Vec2(100, 50), Vec2(100, 0)));
}

TEST_F(CanvasLayoutTest, SizeToContentResolvesNestedLayoutsInnermostFirst) {
  Object& row = Panel->Child(0);
  Panel->Add<SizeToContent>();
  Panel->Add<Stack>().spacing = 10;
  row.Add<SizeToContent>();
  row.Add<Stack>().isVertical = false;
  for (int i = 0; i < 3; ++i) Object::New("icon", &row).GetRect().SetSize({50, 60});
  World->Step(0);
  // The row becomes 3 * 50 wide and as high as its icons. The panel then needs that new height: 60
  // + 70 + 30 + 2 * 10 = 180.
  EXPECT_EQ(row.GetRect().Size(), Vec2(150, 60));
  EXPECT_EQ(Panel->GetRect().Size(), Vec2(150, 180));
  row.Child(0).GetRect().SetHeight(100);
  // The taller icon has no effect on the panel until a layout runs; Rebuild then gives 100 + 70 +
  // 30 + 20 = 220.
  EXPECT_EQ(Panel->GetRect().Height(), 180);
  Panel->Get<Stack>()->Rebuild();  // immediately instead of in the next frame
  EXPECT_EQ(Panel->GetRect().Height(), 220);
}

}  // namespace
