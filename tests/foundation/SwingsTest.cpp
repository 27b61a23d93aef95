/*
 * Checks a pendulum swing and a shake that move a transform over game time. The pendulum's angles
 * are tested first as plain numbers and then on the transform while the fixture's world runs. The
 * shake must stay within its strength and leave the position as it found it.
 */
#include "engine/objects/Object.h"
#include "foundation/utils/Swings.h"
#include "support/GameTest.h"

using namespace Game::Common;
using testing::ElementsAre;
using testing::FloatNear;

namespace {

class SwingsTest : public GameTest {
 protected:
  Transform& Place = Object::New("thing").GetTransform();
};

TEST_F(SwingsTest, APendulumComesToRest) {
  // The angles are 3/4, 2/3 and 1/2 of 20 with alternating signs, then 0 for the last two steps.
  EXPECT_THAT(PendulumAngles(20, 5), ElementsAre(15, FloatNear(-13.333f, 0.001f), 10, 0, 0));
  EXPECT_THAT(PendulumAngles(20, 2), ElementsAre(0, 0));
  EXPECT_THAT(PendulumAngles(20, 0), ElementsAre(0));

  int steps = 0;
  DoLocalSimplePendulumSwing(Place, {0, 0, 1}, 20, 5, 5, {&Place.GetObject(), [&] { ++steps; }});
  EXPECT_FLOAT_EQ(Place.LocalEuler().z, 20);
  World->Run(1);
  EXPECT_NEAR(Place.LocalEuler().z, 15, 0.1f);
  World->Run(1);
  // Euler angles are read as 0 to 360, so -13.333 shows up as 346.667.
  EXPECT_NEAR(Place.LocalEuler().z, 360 - 13.333f, 0.1f);
  World->Run(3.1);
  EXPECT_EQ(steps, 5);
  EXPECT_NEAR(Place.LocalEuler().z, 0, 0.001f);
}

TEST_F(SwingsTest, AShakeEndsWhereItBegan) {
  Place.SetLocalPosition({1, 2, 3});
  DoYShakePosition(Place, 1, 0.5f, 4);
  bool hasMoved = false;
  for (int i = 0; i < 12; ++i) {
    World->Step(0.1f);
    EXPECT_LE(std::abs(Place.LocalPosition().y - 2), 0.5f);
    EXPECT_EQ(Place.LocalPosition().x, 1);
    hasMoved |= Place.LocalPosition().y != 2;
  }
  EXPECT_TRUE(hasMoved);
  World->Step(0.1f);
  EXPECT_EQ(Place.LocalPosition(), Vec3(1, 2, 3));
  DoYShakePosition(Place, 1, 0.5f, 0);
  World->Run(2.1);
  EXPECT_EQ(Place.LocalPosition(), Vec3(1, 2, 3));
}

}  // namespace
