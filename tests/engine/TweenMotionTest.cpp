/*
 * Checks the values that tweens, eases, curves and splines produce rather than the order of their
 * callbacks. Eases, curves and splines are sampled directly, while the object tests start a tween,
 * step the world by fixed times and read the transform back, mostly with a linear ease so that
 * half the time means half the way. Cases that share one object may start where the case before
 * them ended. One test tweens plain members of an owner and destroys it while a tween is still
 * running.
 */
#include <cmath>

#include "engine/objects/Objects.h"
#include "engine/tween/Spline.h"
#include "engine/tween/Tweens.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

void ExpectNear(Vec3 value, Vec3 expected, float error = 1e-4f) {
  EXPECT_LT(Distance(value, expected), error) << value.x << ", " << value.y << ", " << value.z;
}

TEST(Ease, NamedEasesHaveTheExpectedValues) {
  const struct {
    const char* Name;
    float At[3];  // a quarter, a half and three quarters of the time
  } shapes[] = {
      {"linear", {0.25f, 0.5f, 0.75f}},
      {"in-sine", {0.07612f, 0.29289f, 0.61732f}},
      {"OutQuad", {0.4375f, 0.75f, 0.9375f}},
      {"inOutQuad", {0.125f, 0.5f, 0.875f}},
      {"inCubic", {0.015625f, 0.125f, 0.421875f}},
      {"outQuart", {0.68359f, 0.9375f, 0.99609f}},
      {"inOutQuint", {0.015625f, 0.5f, 0.984375f}},
      {"inExpo", {0.005524f, 0.03125f, 0.176777f}},
      {"outCirc", {0.66144f, 0.86603f, 0.96825f}},
      {"inBack", {-0.06414f, -0.0877f, 0.18259f}},
      {"outBack", {0.81741f, 1.0877f, 1.06414f}},
      {"inOutBack", {-0.09968f, 0.5f, 1.09968f}},
      {"outElastic", {0.91161f, 1.01563f, 1.00552f}},
      {"outBounce", {0.47266f, 0.76563f, 0.97266f}},
      {"out-flash", {0.4375f, 0.75f, 0.9375f}},
  };
  for (const auto& shape : shapes) {
    Ease ease;
    ASSERT_TRUE(Ease::Read(shape.Name, ease)) << shape.Name;
    for (int i = 0; i < 3; ++i)
      EXPECT_NEAR(ease.At(static_cast<float>(i + 1) / 4), shape.At[i], 1e-4f) << shape.Name << " " << i;
  }
  // Walks the enum by number, so the named eases have to be contiguous from zero and stand before
  // Curved, which has no readable name of its own.
  for (int name = 0; name < Ease::Curved; ++name) {
    const Ease ease = static_cast<Ease::Name>(name);
    EXPECT_EQ(ease.At(0), 0) << Ease::NameOf(ease.GetName());
    EXPECT_EQ(ease.At(1), 1);
    EXPECT_NEAR(ease.At(1e-4f), 0, 0.02f);  // no jump at either end
    EXPECT_NEAR(ease.At(1 - 1e-4f), 1, 0.02f);
    // Neighbouring samples may differ by 0.05 at most, which catches a gap between the pieces of
    // an ease that is built from several.
    for (float t = 0.001f; t < 1; t += 0.001f) EXPECT_NEAR(ease.At(t), ease.At(t - 0.001f), 0.05f);
    Ease read;
    EXPECT_TRUE(Ease::Read(Ease::NameOf(ease.GetName()), read) && read == ease);
  }
  Ease none;
  EXPECT_FALSE(Ease::Read("outQuadro", none) || Ease::Read("", none) || Ease::Read("curved", none));
}

TEST(Curve, RunsThroughItsKeys) {
  // A key is time, value, slope in, slope out, and the keys are given out of order on purpose of
  // the lookup. Halfway from (0, 1) to (1, 3) the values average 2 and the outgoing slope adds 2 /
  // 8, giving 2.25. An infinite slope holds the value until the next key, so 1.9 still reads 3.
  // Times outside the keys read the nearest end.
  const Curve hill({{2, 0, -1, 0}, {0, 1, 0, 2}, {1, 3, 0, INFINITY}});
  const std::pair<float, float> points[] = {{-5, 1}, {0, 1}, {0.5f, 2.25f}, {1, 3}, {1.9f, 3}, {2, 0}, {9, 0}};
  for (const auto& [time, value] : points) EXPECT_FLOAT_EQ(hill.At(time), value) << time;
  EXPECT_FLOAT_EQ(Curve::Linear().At(0.3f), 0.3f);
  EXPECT_FLOAT_EQ(Curve::EaseInOut().At(0.25f), 0.15625f);
  EXPECT_EQ(Curve().At(1), 0);
}

class TweenMotionTest : public EngineTest {
 protected:
  Object& Moved = Object::New("moved");
  Transform& Place = Moved.GetTransform();
};

TEST_F(TweenMotionTest, ReachesEndValues) {
  // A moved, doubled and turned parent makes local and world values differ: local (2, 4, 6)
  // doubles to (4, 8, 12), turns to (-8, 4, 12) and lands at (2, 4, 12). The world case starts
  // there, so its halfway point to (10, 6, 12) is (6, 5, 12).
  Object& outer = Object::New("outer");
  outer.GetTransform().SetLocalPosition({10, 0});
  outer.GetTransform().SetLocalScale(2);
  outer.GetTransform().SetLocalAngle(90);
  Moved.SetParent(&outer, false);
  const struct {
    const char* Name;
    std::function<Tween()> Make;
    std::function<Vec3()> Read;
    Vec3 Half, End;
  } cases[] = {
      {"local",
       [&] {
         return Tweens::MoveLocal(Moved, {2, 4, 6}, 1);
       },
       [&] { return Place.LocalPosition(); },
       {1, 2, 3},
       {2, 4, 6}},
      {"world",
       [&] {
         return Tweens::Move(Moved, {10, 6, 12}, 1);
       },
       [&] { return Place.Position(); },
       {6, 5, 12},
       {10, 6, 12}},
      {"world y",
       [&] { return Tweens::MoveY(Moved, 2, 1); },
       [&] { return Place.Position(); },
       {10, 4, 12},
       {10, 2, 12}},
      {"by",
       [&] {
         return Tweens::MoveBy(Moved, {0, 0, 2}, 1);
       },
       [&] { return Place.Position(); },
       {10, 2, 13},
       {10, 2, 14}},
      {"scale",
       [&] { return Tweens::Scale(Moved, 3, 1).From(2); },
       [&] { return Place.LocalScale(); },
       {2.5f, 2.5f, 2.5f},
       {3, 3, 3}},
      {"scale x",
       [&] { return Tweens::ScaleX(Moved, -3, 1); },
       [&] { return Place.LocalScale(); },
       {0, 3, 3},
       {-3, 3, 3}},
      {"shorter",
       [&] {
         // From 0 to 270 the shorter way is 90 degrees backwards, so halfway reads 315.
         return Tweens::RotateLocal(Moved, {0, 0, 270}, 1);
       },
       [&] { return Place.LocalEuler(); },
       {0, 0, 315},
       {0, 0, 270}},
      {"full",
       [&] {
         // Full keeps whole turns: 270 to 810 is 540 degrees, so halfway is 540, read as 180, and
         // the end reads as 90.
         return Tweens::RotateLocal(Moved, {0, 0, 810}, 1, Turn::Full);
       },
       [&] { return Place.LocalEuler(); },
       {0, 0, 180},
       {0, 0, 90}},
      {"added",
       [&] {
         return Tweens::RotateBy(Moved, {0, 0, -90}, 1);
       },
       [&] { return Place.LocalEuler(); },
       {0, 0, 45},
       {}},
      {"world turn",
       [&] {
         return Tweens::Rotate(Moved, {0, 0, 0}, 1);
       },
       [&] { return Place.Euler(); },
       {0, 0, 45},
       {}},
  };
  // The order of the cases matters, since each expected halfway value depends on where the
  // previous case left the object.
  for (const auto& test : cases) {
    SCOPED_TRACE(test.Name);
    const Tween tween = test.Make().SetEase(Ease::Linear);
    World->Step(0.5f);
    ExpectNear(test.Read(), test.Half);
    World->Step(0.5f);
    ExpectNear(test.Read(), test.End);
    EXPECT_FALSE(tween);
  }
  EXPECT_EQ(Tweens::Scale(Moved, 3, 1).From({0.5f, 1, 1, 1}).IsActive(), true);
  EXPECT_EQ(Place.LocalScale(), Vec3(0.5f, 1, 1));  // From applies immediately
}

TEST_F(TweenMotionTest, PunchesAndShakesEndWhereTheyBegan) {
  const Vec3 place(0.1f, 0.7f, 0.3f);
  const struct {
    const char* Name;
    std::function<Tween()> Make;
    int Turns;          // how often it changes its direction
    float Least, Most;  // along x
    bool InLine;
  } cases[] = {
      {"punch",
       [&] {
         return Tweens::PunchPosition(Moved, {1, 0}, 0.4f, 10, 0.5f);
       },
       3, -0.333f, 1, true},
      {"stiff",
       [&] {
         return Tweens::PunchPosition(Moved, {1, 0}, 0.4f, 10, 0);
       },
       3, 0, 1, true},
      {"no vibrato",
       [&] {
         return Tweens::PunchPosition(Moved, {1, 0}, 0.4f, 0, 1);
       },
       1, 0, 1, true},
      {"shake on a line",
       [&] {
         return Tweens::ShakePosition(Moved, {1, 0}, 0.4f, 25, 0);
       },
       9, -0.9f, 1, true},
      {"no fading",
       [&] {
         return Tweens::ShakePosition(Moved, {1, 0}, 0.4f, 25, 0, false);
       },
       9, -1, 1, true},
      {"shake", [&] { return Tweens::ShakePosition(Moved, 1, 0.4f, 25); }, 0, -1, 1, false},
  };
  // The expected turns match 0.4 seconds times the vibrato, less one: 25 gives 10 legs with 9
  // turns between them, and 10 gives 4 legs with 3. A vibrato of zero still goes out and back,
  // which is one turn.
  for (const auto& test : cases) {
    SCOPED_TRACE(test.Name);
    Place.SetLocalPosition(place);
    const Tween tween = test.Make().SetEase(Ease::Linear);
    std::vector<float> way;
    float sideways = 0;
    // The handle turns false when the tween ends, so this loop samples the whole motion, including
    // the frame that puts the object back.
    while (tween) {
      World->Step(0.001f);
      way.push_back(Place.LocalPosition().x - place.x);
      sideways = std::max(sideways, std::abs(Place.LocalPosition().y - place.y));
    }
    EXPECT_EQ(Place.LocalPosition(), place);
    const auto [least, most] = std::minmax_element(way.begin(), way.end());
    if (test.InLine) {
      int turns = 0;
      // A turn is where two successive steps have opposite signs, which makes their product
      // negative.
      for (std::size_t i = 2; i < way.size(); ++i) turns += (way[i] - way[i - 1]) * (way[i - 1] - way[i - 2]) < 0;
      EXPECT_EQ(turns, test.Turns);
      EXPECT_NEAR(*least, test.Least, 0.02f);
      EXPECT_NEAR(*most, test.Most, 0.02f);
      EXPECT_EQ(sideways, 0);
    } else {
      EXPECT_GE(*least, test.Least);
      EXPECT_LE(*most, test.Most);
      EXPECT_GT(sideways, 0.1f);
    }
  }
}

TEST_F(TweenMotionTest, FollowsPathsAtAnEvenSpeed) {
  Place.SetLocalPosition({0, 0});
  // The path starts at the current position and is 3 + 1 = 4 long, so in 4 seconds each second
  // covers one unit, corner or not.
  Tweens::PathLocal(Moved, {{3, 0}, {3, 1}}, 4).SetEase(Ease::Linear);
  const Vec3 straight[] = {{1, 0}, {2, 0}, {3, 0}, {3, 1}};
  for (const Vec3& place : straight) {
    World->Step(1);
    ExpectNear(Place.LocalPosition(), place);
  }

  for (const PathShape shape : {PathShape::Smooth, PathShape::Cubic}) {
    Place.SetLocalPosition({0, 0});
    // A smooth path runs through its points. A cubic one lists the end point first and then its
    // two control points, so here it ends at (4, 0) and peaks at 0.75 * 2 = 1.5.
    const std::vector<Vec3> points = shape == PathShape::Smooth ? std::vector<Vec3>{{1, 2}, {4, 2}, {4, 0}}
                                                                : std::vector<Vec3>{{4, 0}, {0, 2}, {4, 2}};
    Tweens::Path(Moved, points, 1, shape, 10, PathFacing::Along).SetEase(Ease::Linear);
    World->Step(0.01f);
    std::vector<float> steps;
    float highest = 0;
    for (int i = 1; i < 99; ++i) {
      const Vec3 before = Place.Position();
      const Vec3 ahead = Place.Right();
      World->Step(0.01f);
      const Vec3 step = Place.Position() - before;
      steps.push_back(Length(step));
      highest = std::max(highest, Place.Position().y);
      // Compares the facing before the step with the step itself; 0.97 allows about 14 degrees
      // between them.
      EXPECT_GT(Dot(Normalized(step), ahead), 0.97f) << i;
    }
    const auto [least, most] = std::minmax_element(steps.begin(), steps.end());
    EXPECT_LT(*most / *least, 1.2f);
    EXPECT_NEAR(highest, shape == PathShape::Smooth ? 2.2f : 1.5f, 0.1f);
    World->Step(0.02f);
    EXPECT_EQ(Place.Position(), Vec3(4, 0));
    // Following the path has turned the object, so the angle is reset for the next shape.
    Place.SetLocalAngle(0);
  }

  // Incremental quarter turns continue round the circle.
  Place.SetLocalPosition({1, 0, 5});
  // The centre is an offset from the start: (1, 0) plus (-1, 0) is the origin. The z of 5 is kept.
  Tweens::Arc(Moved, {-1, 0}, 90, 1).SetLoops(-1, LoopType::Incremental);
  const Vec3 corners[] = {{0, 1, 5}, {-1, 0, 5}, {0, -1, 5}, {1, 0, 5}, {0, 1, 5}};
  for (const Vec3& corner : corners) {
    World->Step(1);
    ExpectNear(Place.LocalPosition(), corner);
  }
}

TEST_F(TweenMotionTest, TweensMembersAndAccessorsUntilTheOwnerIsDestroyed) {
  struct Owner : Tracked {
    int Gold = 7;
    double Amount = 0.1;
    Color Tint = Color::Clear;
    Vec2 Size{1, 1};
    int Calls = 0;
    Vec2 GetSize() const { return Size; }
    void SetSize(const Vec2& size) { Size = size, ++Calls; }
  };
  auto owner = std::make_unique<Owner>();
  Owner* it = owner.get();
  Tweens::To(it, &Owner::Gold, 10, 1).SetEase(Ease::Linear);
  Tweens::To(it, &Owner::Amount, 12345678901.3, 1).SetEase(Ease::Linear);
  Tweens::To(it, &Owner::Tint, Color{1, 0.5f, 0, 1}, 1).SetEase(Ease::Linear);
  const Tween size = Tweens::To(it, &Owner::GetSize, &Owner::SetSize, Vec2(3, 5), 2).SetEase(Ease::Linear);
  World->Step(0.5f);
  EXPECT_EQ(it->Gold, 9);  // 8.5
  EXPECT_EQ(it->Tint, (Color{0.5f, 0.25f, 0, 0.5f}));
  World->Step(0.5f);
  EXPECT_EQ(it->Gold, 10);
  // The end value is reached exactly, which a detour through float could not do for this number.
  EXPECT_EQ(it->Amount, 12345678901.3);
  EXPECT_EQ(it->Size, Vec2(2, 3));
  // The size tween runs for two seconds and is only half done here. It has to die with its owner,
  // or the step below would call a setter on a destroyed object.
  owner.reset();
  EXPECT_FALSE(size);
  World->Step(1);
}

TEST(Spline, MovesItsEndsAndKeepsItsTangents) {
  // A knot is position, tangent in, tangent out, with tangents relative to the position. The
  // control points are therefore (0, 0), (0, 2), (4, 2) and (4, 0), whose middle is (2, 1.5).
  // Moving an end takes its tangent along unchanged.
  Spline spline({{{0, 0}, {}, {0, 2}}, {{4, 0}, {0, 2}, {}}});
  ExpectNear(spline.At(0.5f), {2, 1.5f});
  spline.MoveFirst({10, 0});
  spline.MoveLast({14, 2});
  EXPECT_EQ(spline.At(0), Vec3(10, 0));
  EXPECT_EQ(spline.At(1), Vec3(14, 2));
  EXPECT_EQ(spline.Knots()[0].Out, Vec3(0, 2));
  ExpectNear(spline.Direction(0), {0, 1}, 0.05f);
  EXPECT_EQ(Spline().At(0.5f), Vec3());
  EXPECT_EQ(Spline({{{1, 2}, {}, {}}}).At(0.5f), Vec3(1, 2));
}

}  // namespace
