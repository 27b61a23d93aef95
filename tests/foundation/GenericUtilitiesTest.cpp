/*
 * Checks general helpers for shuffling, line crossings, bell-shaped random draws, flag names and
 * transform scales. The shuffle runs on replayed draws and so has one exact result, whereas the
 * Gaussian test uses many draws and checks their bounds and mean. The other tests compare exact
 * values.
 */
#include "foundation/utils/CorvelHelpers.h"
#include "foundation/utils/EnumMaskExtensions.h"
#include "foundation/utils/Extensions.h"
#include "support/GameTest.h"

using namespace Brivanta::Utility::GenericUtilities;
using testing::ElementsAre;

namespace {

enum class Mask { None = 0, All = 3, A = 1, B = 2 };
BOOST_DESCRIBE_ENUM(Mask, None, All, A, B)

class GenericUtilitiesTest : public GameTest {};

TEST_F(GenericUtilitiesTest, ShuffleDrawsFromTheEnd) {
  // The first draw swaps place 3 with place 0, giving 4 2 3 1. The second leaves place 2 alone,
  // and the third swaps places 1 and 0, giving 2 4 3 1.
  Engine::Random().Replay({0.0, 0.9, 0.0});
  std::vector<int> numbers{1, 2, 3, 4};
  Brivanta::Utility::GenericUtilities::Extensions::Shuffle(numbers);
  EXPECT_THAT(numbers, ElementsAre(2, 4, 3, 1));
}

TEST_F(GenericUtilitiesTest, LineSegmentsIntersectInTheXZPlane) {
  struct Case {
    Vec3 A1, A2, B1, B2;
    bool Cross;
    Vec3 Hit;
  };
  // Height plays no part in whether the segments cross, and the hit takes its height from the
  // first one: halfway along it, y is 4. Touching at an end counts as crossing, but overlapping on
  // one line does not.
  for (const Case& each : std::vector<Case>{{{0, 0, 0}, {4, 8, 4}, {0, 0, 4}, {4, 0, 0}, true, {2, 4, 2}},
                                            {{0, 0, 0}, {1, 0, 0}, {1, 0, 0}, {1, 0, 5}, true, {1, 0, 0}},
                                            {{0, 0, 0}, {1, 0, 0}, {1.1f, 0, 0}, {1.1f, 0, 5}, false, {}},
                                            {{0, 0, 0}, {2, 0, 0}, {1, 0, 0}, {3, 0, 0}, false, {}}}) {
    // A start value that no case expects shows that the hit is written even without a crossing,
    // when it becomes zero.
    Vec3 hit(9, 9, 9);
    EXPECT_EQ(CorvelHelpers::Physics::LineLineIntersection(each.A1, each.A2, each.B1, each.B2, hit), each.Cross);
    EXPECT_EQ(hit, each.Hit);
  }
}

TEST_F(GenericUtilitiesTest, GaussianDrawsStayInTheirRange) {
  double sum = 0;
  for (int i = 0; i < 10'000; ++i) {
    const float draw = CorvelHelpers::Random::GetGaussianDistributedRange(0, 7);
    ASSERT_TRUE(draw >= 0 && draw <= 7);
    sum += draw;
  }
  EXPECT_NEAR(sum / 10'000, 3.5, 0.05);
}

TEST_F(GenericUtilitiesTest, FlagMasksGiveTheirNames) {
  using namespace EnumMaskExtensions;
  // An entry is listed when it shares a bit with the value, so A also gives All, and None is not
  // listed. Names come in order of value, not of declaration.
  EXPECT_THAT(ToNames(Mask::A), ElementsAre("A", "All"));
  EXPECT_EQ(ToNamesStr(Mask::All), "A,B,All");
  EXPECT_EQ(ToNamesStr(Mask::None), "");
  EXPECT_TRUE(IsIn(Mask::A, Mask::None));
  EXPECT_FALSE(IsIn(Mask::A, Mask::All));
}

TEST_F(GenericUtilitiesTest, SettingOneAxisKeepsTheOthers) {
  Object& object = Object::New("a");
  object.GetTransform().SetLocalScale({1, 2, 3});
  Brivanta::Utility::GenericUtilities::Extensions::SetLocalScaleY(object.GetTransform(), 0);
  EXPECT_EQ(object.GetTransform().LocalScale(), Vec3(1, 0, 3));
}

}  // namespace
