/*
 * Feeds simulated touches to the input handler and checks the pointer, swipes and joystick that it
 * derives from them. A press, move or release is only seen at the next World->Step, and the length
 * of that step is the time that passed. The tests therefore set up touches, step, and then read
 * the static getters.
 */
#include "engine/input/Touches.h"
#include "engine/objects/Object.h"
#include "foundation/managers/InputHandler.h"
#include "support/GameTest.h"

using namespace Brivanta::Utility::GenericUtilities;

namespace {

class InputHandlerTest : public GameTest {
 protected:
  void SetUp() override { Handler.distanceType = InputHandler::DistanceType::Pixels; }
  // A drag from (500, 500) that ends after `seconds`.
  SwipeDirection Drag(Vec2 by, float seconds) {
    Input.Press({500, 500});
    World->Step(0.01f);
    Input.Release(Vec2(500, 500) + by);
    // This step delivers the release, so its length decides whether the drag was quick enough to
    // be a swipe.
    World->Step(seconds);
    const SwipeDirection swipe = InputHandler::Swipe();
    // A swipe is reported for one step only and must be gone after the next.
    World->Step(0.01f);
    EXPECT_EQ(InputHandler::Swipe(), SwipeDirection::None);
    return swipe;
  }
  Engine::Touches& Input = World->Get<Engine::Touches>();
  InputHandler& Handler = Object::New("input").Add<InputHandler>();
};

TEST_F(InputHandlerTest, ThePointerIsTheFirstFinger) {
  Input.Press({10, 20}, 1);
  Input.Press({90, 90}, 2);
  World->Step(0.1f);
  EXPECT_TRUE(InputHandler::GetMouseButtonDown() && InputHandler::GetMouseButton());
  Input.Release({30, 20}, 1);
  // The second finger moves in the same step, but the pointer's delta stays 30 - 10 = 20 across
  // and 20 - 20 = 0 up.
  Input.Move({0, 0}, 2);
  World->Step(0.1f);
  EXPECT_TRUE(InputHandler::GetMouseButtonUp() && !InputHandler::GetMouseButton());
  EXPECT_EQ(InputHandler::GetMousePosition(), Vec3(30, 20));
  EXPECT_EQ(InputHandler::DeltaMousePosition(), Vec2(20, 0));
  EXPECT_FALSE(InputHandler::IsPointerOverSceneObject());
  Input.Release({0, 0}, 2);
  // One step handles the last release; after another without fingers the position is back to zero.
  World->Step(0.1f);
  World->Step(0.1f);
  EXPECT_EQ(InputHandler::GetMousePosition(), Vec3());
}

TEST_F(InputHandlerTest, AQuickReleaseIsASwipe) {
  EXPECT_EQ(Drag({100, 0}, 0.05f), SwipeDirection::Right);
  EXPECT_EQ(Drag({100, 0}, 1), SwipeDirection::None);
  // The longer axis gives the direction, and a tie goes to the vertical one: 99 against 100 is
  // Left, 100 against 100 is Up.
  EXPECT_EQ(Drag({-100, 99}, 0.05f), SwipeDirection::Left);
  EXPECT_EQ(Drag({-100, 100}, 0.05f), SwipeDirection::Up);
  EXPECT_EQ(Drag({100, -100}, 0.05f), SwipeDirection::Down);
  EXPECT_EQ(Drag({100, 0}, 0), SwipeDirection::None);  // no time has passed
}

TEST_F(InputHandlerTest, TheJoystickFollowsTheFinger) {
  Input.Press({500, 500});
  World->Step(0.1f);
  Input.Move({505, 500});
  World->Step(0.1f);
  // Five pixels from the center are too few to give any input.
  EXPECT_EQ(InputHandler::GetJoystickInput(), Vec2());
  Input.Move({900, 500});
  World->Step(0.1f);
  // The center is pulled along so that it stays 250 pixels behind the finger: 900 - 250 = 650.
  EXPECT_EQ(InputHandler::JoystickCenter(), Vec2(650, 500));
  EXPECT_EQ(InputHandler::JoystickPosition(), Vec2(900, 500));
  EXPECT_EQ(InputHandler::GetJoystickInput(), Vec2(1, 0));
  Input.Release({900, 500});
  World->Step(0.1f);
  EXPECT_FALSE(InputHandler::IsActiveJoystick());
}

TEST_F(InputHandlerTest, ASecondHandlerRemovesItself) {
  const Ref<Object> other = &Object::New("other");
  other->Add<InputHandler>();
  World->Step(0.1f);
  ASSERT_TRUE(other);
  // Only the extra component is removed; the object that carried it stays alive. The fixture's own
  // handler came first and is kept.
  EXPECT_EQ(other->Get<InputHandler>(), nullptr);
}

}  // namespace
