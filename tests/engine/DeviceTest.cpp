#include "engine/device/Application.h"
#include "engine/input/Touches.h"
#include "engine/objects/Object.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;

class Early : public Component {
 public:
  static constexpr int Order = -1;
  void OnPaused(bool paused) override { heard.push_back(paused ? "early paused" : "early resumed"); }
};
class Late : public Component {
 public:
  void OnPaused(bool paused) override { heard.push_back(paused ? "late paused" : "late resumed"); }
  void OnFocusChanged(bool focused) override { heard.push_back(focused ? "focus" : "no focus"); }
  void OnQuit() override { heard.push_back("quit"); }
};

using DeviceTest = EngineTest;

TEST_F(DeviceTest, TheGameHearsOfEachChangeOnceAndInOrder) {
  heard.clear();
  Object& object = Object::New("object");
  object.Add<Late>();
  object.Add<Early>();
  auto& application = Application::Current();
  application.PauseChanged.Add(&object, [](bool) { heard.push_back("service"); });
  Touches::Current().Press(Vec2(1, 1));
  World->Step(0.1f);

  application.ChangeFocus(false);
  application.Pause(true);
  application.Pause(true);
  EXPECT_THAT(heard, IsEmpty());
  World->Step(0.1f);
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre("no focus", "service", "early paused", "late paused"));
  EXPECT_TRUE(application.IsPaused());
  EXPECT_EQ(Touches::Current().All().at(0).Phase, TouchPhase::Canceled);

  application.Pause(false);
  application.Quit();
  application.ChangeFocus(true);
  World->Step(0.1f);
  EXPECT_THAT(heard, ElementsAre("service", "early resumed", "late resumed", "quit"));
}

}  // namespace
