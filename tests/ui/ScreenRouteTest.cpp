/*
 * Checks that dispatching a signal opens or closes the screen its route names and hands over the
 * right properties. The routes are declared once for the whole program, and each test's frame
 * subscribes to them. Mistakes in ids show up only as logged errors, which the last two tests
 * collect.
 */
#include "engine/assets/RegisterComponent.h"
#include "ui/FrameScene.h"
#include "ui/framework/ScreenRoute.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct RoutedProperties : WindowProperties {
  explicit RoutedProperties(int number = 0) : Number(number) {}
  int Number;
};

class RoutedWindow : public AWindowController<RoutedProperties> {
  using Base = AWindowController<RoutedProperties>;
  BOOST_DESCRIBE_CLASS(RoutedWindow, (Base), (), (), ())
};
ENGINE_COMPONENT(RoutedWindow);

struct OpenRouted : ASignal<std::shared_ptr<RoutedProperties>> {};
struct OpenRoutedWithSum : ASignal<int, int> {};
struct CloseRouted : ASignal<> {};
struct OpenMistyped : ASignal<> {};

// SubscribeAll is given only the frame, so declaring the routes here is what makes them known to
// it. The last id matches no screen on purpose.
const ScreenRoute TestRoutes[] = {
    ScreenRoute::Open<OpenRouted>("Routed"),
    ScreenRoute::Open<OpenRoutedWithSum>("Routed",
                                         [](int a, int b) { return std::make_shared<RoutedProperties>(a + b); }),
    ScreenRoute::Close<CloseRouted>("Routed"),
    ScreenRoute::Open<OpenMistyped>("Ruoted"),
};

class ScreenRouteTest : public FrameTest {
 protected:
  // The asset is written first, so the screen exists when a route opens it.
  ScreenRouteTest() {
    Assets.WriteScreen("feature/Routed", R"({"type": "RoutedWindow"})");
    ScreenRoute::SubscribeAll(*Frame);
  }
  RoutedWindow& Routed() { return *Frame->FindScreen("Routed")->GetObject().Get<RoutedWindow>(); }
};

TEST_F(ScreenRouteTest, ThePayloadReachesTheScreen) {
  Signals::Get<OpenRouted>().Dispatch(std::make_shared<RoutedProperties>(7));
  EXPECT_TRUE(Routed().IsVisible());
  EXPECT_EQ(Routed().Properties().Number, 7);
  Signals::Get<CloseRouted>().Dispatch();
  EXPECT_FALSE(Routed().IsVisible());
  // The route turns the two numbers into one payload, 2 + 3 = 5, which also replaces the 7 of the
  // earlier opening.
  Signals::Get<OpenRoutedWithSum>().Dispatch(2, 3);
  EXPECT_EQ(Routed().Properties().Number, 5);
}

TEST_F(ScreenRouteTest, AMistypedIdIsLogged) {
  Signals::Get<OpenMistyped>().Dispatch();
  // Two errors are expected in this order: the asset is not found, then the frame cannot open the
  // id.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("screens/Ruoted"), HasSubstr("Tried to open Screen id Ruoted")));
}

TEST_F(ScreenRouteTest, AnIdInTwoFoldersIsLogged) {
  // The id is the last part of the path, so the same name in another folder collides. Building a
  // catalog is enough to log it.
  Assets.WriteScreen("other/Routed", R"({"type": "RoutedWindow"})");
  ScreenCatalog();
  EXPECT_THAT(TakeErrors(), ElementsAre("screens/feature/Routed and screens/other/Routed have the same screen id"));
}

}  // namespace
