/*
 * Checks how RectTransform derives size and position from anchors, pivot, offsets and the parent,
 * and how it converts back when a position is set directly. Outer is a root of 400 x 200 and Inner
 * its child; tests change one and read the other. Most expected values are local positions of the
 * pivot, measured from the middle of the parent. Later tests cover copies, plain objects and
 * parents with rotation or scale.
 */
#include "CanvasScene.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

class CanvasRectTest : public EngineTest {
 protected:
  void SetUp() override {
    // GetRect throws for a plain object, so a root gets its rectangle from RectTransform::Of.
    // Inner can use GetRect, being created under a parent that has one.
    Outer = &RectTransform::Of(Object::New("outer"));
    Outer->SetSize({400, 200});
    Inner = &Object::New("inner", &Outer->GetObject()).GetRect();
  }
  static Vec2 Local(const RectTransform& rect) { return rect.LocalPosition(); }

  RectTransform* Outer = nullptr;
  RectTransform* Inner = nullptr;
};

TEST_F(CanvasRectTest, AnchorsFollowTheParentsSize) {
  struct Case {
    const char* Name;
    // The size is the span of the anchors plus Delta. For "stretched" that is 400 - 20 = 380 and
    // 200 - 20 = 180.
    Vec2 Min, Max, Pivot, Anchored, Delta;
    Vec2 Size, Place;            // in 400 x 200
    // A point anchor moves with its corner: "top right" lies at 200 - 5 = 195 in a width of 400
    // and at 300 - 5 = 295 in 600.
    Vec2 LaterSize, LaterPlace;  // in 600 x 200
  } const cases[] = {
      {"middle", {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {10, 20}, {50, 60}, {50, 60}, {10, 20}, {50, 60}, {10, 20}},
      {"top right", {1, 1}, {1, 1}, {1, 1}, {-5, -5}, {50, 60}, {50, 60}, {195, 95}, {50, 60}, {295, 95}},
      {"stretched", {0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-20, -20}, {380, 180}, {0, 0}, {580, 180}, {0, 0}},
      {"lower half, by its left edge",
       {0, 0},
       {1, 0.5f},
       {0, 0.5f},
       {0, 0},
       {0, 0},
       {400, 100},
       {-200, -50},
       {600, 100},
       {-300, -50}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.Name);
    // The previous case left the width at 600.
    Outer->SetSize({400, 200});
    Inner->SetAnchors(c.Min, c.Max);
    Inner->SetPivot(c.Pivot);
    Inner->SetAnchoredPosition(c.Anchored);
    Inner->SetSizeDelta(c.Delta);
    EXPECT_EQ(Inner->Size(), c.Size);
    EXPECT_EQ(Local(*Inner), c.Place);
    Outer->SetWidth(600);
    EXPECT_EQ(Inner->Size(), c.LaterSize);
    EXPECT_EQ(Local(*Inner), c.LaterPlace);
    // Writing back the offsets just read must restore the same anchored position and size delta,
    // even though the parent has been resized.
    const Vec2 min = Inner->OffsetMin(), max = Inner->OffsetMax();
    Inner->SetOffsets(min, max);
    EXPECT_EQ(Inner->AnchoredPosition(), c.Anchored);
    EXPECT_EQ(Inner->SizeDelta(), c.Delta);
  }
}

TEST_F(CanvasRectTest, SettingThePositionUpdatesTheAnchoredPosition) {
  Inner->SetAnchor({0, 1});
  Inner->SetLocalPosition({-190, 80, 7});
  // The upper left anchor lies at (-200, 100), so the offsets are -190 + 200 = 10 and 80 - 100 =
  // -20.
  EXPECT_EQ(Inner->AnchoredPosition(), Vec2(10, -20));
  Outer->SetSize({500, 300});
  EXPECT_EQ(Local(*Inner), Vec2(-240, 130));
  EXPECT_EQ(Inner->LocalPosition().z, 7);
  Outer->SetAnchoredPosition({1000, 0});
  EXPECT_EQ(Vec2(Inner->Position()), Vec2(760, 130));

  // Reparenting keeps either the world position or the anchored position.
  RectTransform& other = RectTransform::Of(Object::New("other"));
  other.SetSize({100, 100});
  Inner->GetObject().SetParent(&other.GetObject());
  EXPECT_EQ(Vec2(Inner->Position()), Vec2(760, 130));
  // The new parent's upper left corner is at (-50, 50), which gives 760 + 50 = 810 and 130 - 50 =
  // 80.
  EXPECT_EQ(Inner->AnchoredPosition(), Vec2(810, 80));
  Inner->GetObject().SetParent(&Outer->GetObject(), false);
  EXPECT_EQ(Inner->AnchoredPosition(), Vec2(810, 80));
  // Outer's upper left corner is at (1000 - 250, 150) in the world, and the kept offset of (810,
  // 80) is added to it.
  EXPECT_EQ(Vec2(Inner->Position()), Vec2(1560, 230));
}

TEST_F(CanvasRectTest, InsetsAndCopies) {
  // The arguments are left, bottom, right and top, which leaves 400 - 10 - 30 = 360 by 200 - 20 -
  // 40 = 140.
  Inner->Fill(10, 20, 30, 40);
  EXPECT_EQ(Inner->Size(), Vec2(360, 140));
  EXPECT_EQ(Vec2(Inner->Left(), Inner->Bottom()), Vec2(10, 20));
  EXPECT_EQ(Vec2(Inner->Right(), Inner->Top()), Vec2(30, 40));
  Inner->SetTop(0);
  EXPECT_EQ(Inner->Height(), 180);
  EXPECT_EQ(Inner->WorldBounds(), (Rect{-190, -80, 360, 180}));

  RectTransform& copy = Inner->GetObject().Copy(&Outer->GetObject()).GetRect();
  EXPECT_EQ(copy.WorldBounds(), Inner->WorldBounds());
  Outer->SetWidth(100);
  // The copy keeps its anchors as well as its size, so it still follows the parent: 100 - 10 - 30
  // = 60.
  EXPECT_EQ(copy.Width(), 60);
  EXPECT_THROW(Object::New("plain").GetRect(), std::logic_error);
}

TEST_F(CanvasRectTest, FitOntoCoversARectangleUnderAnotherParent) {
  RectTransform& turned = Object::New("turned", &Outer->GetObject()).GetRect();
  // The off-centre pivot, the rotation and the mirrored scale, together with the scaled parent of
  // the hole, rule out a fit that merely copies position and size.
  turned.SetPivot({0, 1});
  turned.SetLocalPosition({30, 40});
  turned.SetLocalAngle(30);
  turned.SetLocalScale({2, -2, 1});
  turned.SetSize({70, 50});
  RectTransform& other = RectTransform::Of(Object::New("other"));
  other.SetLocalScale(0.5f);
  RectTransform& hole = Object::New("hole", &other.GetObject()).GetRect();
  hole.Fill();
  hole.FitOnto(turned);
  // Corners are compared in order, so a hole that covers the same area without being mirrored
  // fails.
  for (int i = 0; i < 4; ++i) EXPECT_LT(Distance(hole.WorldCorners()[i], turned.WorldCorners()[i]), 1e-3f) << i;
}

TEST_F(CanvasRectTest, ARectMadeOfAPlainObjectMovesItsChildren) {
  Object& parent = Object::New("parent");
  Object& child = Object::New("child", &parent);
  // Reading the position before the conversion matters: a world position remembered from here
  // would still be 0 in the last check.
  EXPECT_EQ(child.GetTransform().Position().x, 0);
  RectTransform::Of(parent).SetPosition({5, 0, 0});
  EXPECT_EQ(child.GetTransform().Position().x, 5);
}

}  // namespace
