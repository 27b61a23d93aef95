/*
 * Writes JSON templates into a temporary asset folder, loads them through Templates and checks the
 * canvas objects copied from them. The tests cover the forms of the "rect" key, a list built from
 * nested templates, and the errors for bad keys. Files have to be written before Templates::Find
 * asks for them. Positions are read after the copy has been placed under a parent, because anchors
 * depend on the parent's size.
 */
#include "CanvasScene.h"
#include "engine/assets/Templates.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Stack.h"
#include "support/AssetFolder.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class CanvasTemplateTest : public EngineTest {
 protected:
  void Write(const std::string& path, const std::string& text) const {
    _assets.Write("templates/" + path + ".json", text);
  }

 private:
  AssetFolder _assets;
};

TEST_F(CanvasTemplateTest, RectKeyAnchorsToTheNamedEdges) {
  CanvasScene scene;
  RectTransform& parent = scene.Add("parent", {0, 0, 400, 300}).GetRect();
  struct Case {
    const char* Text;
    // With top 20, right 10 and size 100 x 80, the corner is at 400 - 10 - 100 = 290 and 300 - 20
    // - 80 = 200. Given left 40 and right 60 instead, the width follows the parent: 300, then 400.
    Rect Place, Later;  // in a parent of 400 x 300, then of 500 x 300; from its lower left corner
  } const cases[] = {
      {R"({"size": [100, 80]})", {150, 110, 100, 80}, {200, 110, 100, 80}},
      {R"({"top": 20, "right": 10, "width": 100, "height": 80})", {290, 200, 100, 80}, {390, 200, 100, 80}},
      {R"({"left": 40, "right": 60, "bottom": 5, "height": 80})", {40, 5, 300, 80}, {40, 5, 400, 80}},
      {R"("fill")", {0, 0, 400, 300}, {0, 0, 500, 300}},
      {R"({"anchorMin": [0, 0], "anchorMax": [0.5, 1], "left": 10})", {10, 0, 190, 300}, {10, 0, 240, 300}},
      {R"({"anchor": [0.5, 1], "pivot": [0.5, 1], "position": [0, -30], "size": [100, 80]})",
       {150, 190, 100, 80},
       {200, 190, 100, 80}},
  };
  int number = 0;
  for (const Case& c : cases) {
    SCOPED_TRACE(c.Text);
    // A name per case keeps one case from finding the template of another.
    const std::string name = "rect" + std::to_string(++number);
    // The text is inserted as raw JSON, so a case can be an object or, like "fill", a quoted
    // string.
    Write(name, std::string(R"({"name": "r", "rect": )") + c.Text + "}");
    const RectTransform& rect = Templates::Find(name)->Copy(&parent.GetObject()).GetRect();
    // Measures anew at each call, since the parent's width changes between the two checks.
    // Subtracting the parent's lowest corner makes the result independent of its pivot.
    const auto place = [&] {
      const Vec2 low = Vec2(parent.PointToLocal(rect.WorldCorners()[0])) - parent.LocalRect().Min();
      return Rect{std::round(low.x), std::round(low.y), rect.Width(), rect.Height()};
    };
    parent.SetWidth(400);
    EXPECT_EQ(place(), c.Place);
    parent.SetWidth(500);
    EXPECT_EQ(place(), c.Later);
  }
}

TEST_F(CanvasTemplateTest, AScrollingListIsBuiltFromTemplates) {
  // The row gives no width of its own; its left and right insets stretch it across the list.
  Write("Row", R"({"name": "Row", "rect": {"left": 0, "right": 0, "height": 90},
    "components": [{"type": "Image", "fields": {"color": "#ff0000", "type": "Sliced"}}, {"type": "Button"}]})");
  // "@content" refers to the child of that name. The second row overrides the height and one field
  // of its Image component, and keeps the rest of the Row template, such as the insets.
  Write("List", R"({"name": "List", "rect": {"size": [300, 400]},
    "components": [{"type": "ScrollView", "fields": {"content": "@content"}}, {"type": "RectMask"}],
    "children": [{"name": "content", "rect": {"left": 0, "right": 0, "top": 0, "pivot": [0.5, 1]},
      "components": [{"type": "SizeToContent", "fields": {"fitsWidth": false}},
                     {"type": "Stack", "fields": {"spacing": 10, "padding": {"top": 5}}}],
      "children": [{"template": "Row"}, {"template": "Row", "rect": {"height": 50}, "Image.color": "#00ff00"}]}]})");
  CanvasScene scene;
  const Object& list = Templates::Find("List")->Copy(&scene.Main.GetObject());
  World->Step(0);
  const ScrollView& view = *list.Get<ScrollView>();
  EXPECT_EQ(view.content, list.Find("content"));
  // The height is 5 + 90 + 10 + 50 = 155. The width stays with the anchors because fitsWidth is
  // off.
  EXPECT_EQ(view.ContentSize(), Vec2(300, 155));
  EXPECT_EQ(view.content->Child(1).Get<Image>()->color, Color(0, 1, 0, 1));
  EXPECT_EQ(view.content->Child(1).GetRect().Size(), Vec2(300, 50));
  // The pivot is at the top edge, so the content grows downwards from 0.
  EXPECT_EQ(view.Content().LocalRect().Min().y, -155);
}

TEST_F(CanvasTemplateTest, AnInvalidRectKeyIsReported) {
  Write("T", R"({"name": "T", "rect": {"left": 1, "right": 2, "width": 3}})");
  Write("U", R"({"name": "U", "rect": {"middle": 1}})");
  // Looking a template up is enough to report its errors; no copy is made. The errors are expected
  // in the order of these calls.
  Templates::Find("T");
  Templates::Find("U");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("T: rect: is stretched, so it cannot have a width"),
                                        HasSubstr("U: rect: unknown key middle")));
}

}  // namespace
