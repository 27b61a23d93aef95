/*
 * Steps two small widget animations through known times and checks their sizes and sprites. The
 * objects are built by hand instead of loaded from a template, so each test has to wire up the
 * references its component needs.
 */
#include "support/GameTest.h"
#include "ui/widgets/motion/CoinSpinner.h"
#include "ui/widgets/motion/FireController.h"

namespace {

using MotionTest = GameTest;

TEST_F(MotionTest, AFireControllerWidensItsMaskAtEachRevealEvent) {
  Object& figure = Object::New("skeleton");
  figure.ReplaceTransform(std::make_unique<Engine::RectTransform>(figure));
  auto& skeleton = figure.Add<Engine::SkeletonGraphic>();
  const auto prototype = Object::NewPrototype("mask");
  prototype->ReplaceTransform(std::make_unique<Engine::RectTransform>(*prototype));
  prototype->GetRect().SetSize({200, 50});
  // Set on the prototype, so the copy listens to the same skeleton that the test raises its events
  // on.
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
  // A second event half a second after the first starts the effect over: the width is about 100
  // again, not 50, and the return to 200 has not begun to show.
  for (int reveal = 0; reveal < 2; ++reveal) {
    send(FireController::RevealEvent);
    EXPECT_NEAR(mask.Width(), 100, 5);
  }
  World->Run(0.6);
  EXPECT_EQ(mask.Size(), Vec2(200, 50));
}

TEST_F(MotionTest, ACoinSpinnerShowsItsSpritesInALoop) {
  Object& coin = Object::New("coin");
  // Inactive until image and sprites are set, since the spinner starts when it is activated.
  coin.SetActive(false);
  auto& spinner = coin.Add<CoinSpinner>();
  spinner.coinImage = coin.Add<Engine::Image>();
  spinner.sprites = {Engine::Sprite::Find("pieces/red"), Engine::Sprite::Find("pieces/blue")};
  // Four steps of 0.02 seconds pass through both sprites twice. Deactivating returns to the first,
  // so the second use starts like the first.
  for (int use = 0; use < 2; ++use) {
    coin.SetActive(true);
    for (const char* name : {"pieces/red", "pieces/blue", "pieces/red", "pieces/blue"}) {
      World->Step(0.02f);
      EXPECT_EQ(spinner.coinImage->sprite.Name(), name);
    }
    coin.SetActive(false);
    EXPECT_EQ(spinner.coinImage->sprite.Name(), "pieces/red");
  }
}

}  // namespace
