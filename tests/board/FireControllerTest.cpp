/*
 * Raises skeleton events by hand and reads the width of a 200 x 50 mask half a second after each,
 * so that both the start and the speed of the widening show.
 */
#include "board/effects/particles/FireController.h"
#include "support/GameTest.h"

namespace {

using FireControllerTest = GameTest;

TEST_F(FireControllerTest, EachRevealEventWidensTheMaskFromZero) {
  Object& figure = Object::New("skeleton");
  Engine::RectTransform::Of(figure);
  auto& skeleton = figure.Add<Engine::SkeletonGraphic>();
  const auto prototype = Object::NewPrototype("mask");
  Engine::RectTransform::Of(*prototype).SetSize({200, 50});
  prototype->Add<FireController>().triggerSource = skeleton;
  const Engine::RectTransform& mask = prototype->Copy().GetRect();
  const auto send = [&](const char* name) {
    Engine::AnimationEvent event;
    event.Name = name;
    skeleton.Happened.Raise({}, event);
    World->Run(0.5);
  };
  send("other");
  EXPECT_EQ(mask.Width(), 200);
  // Half of 200 after 0.5 seconds; the second pass reads about 100 again only because the event
  // restarts the widening from zero.
  for (int reveal = 0; reveal < 2; ++reveal) {
    send(FireController::RevealEvent);
    EXPECT_NEAR(mask.Width(), 100, 5);
  }
  World->Run(0.6);
  EXPECT_EQ(mask.Size(), Vec2(200, 50));
}

}  // namespace
