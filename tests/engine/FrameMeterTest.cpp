#include <ctime>

#include "engine/frame/FrameMeter.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

// Keeps this thread busy, however fast the machine is.
void Work(double milliseconds) {
  const std::clock_t end = std::clock() + static_cast<std::clock_t>(milliseconds * CLOCKS_PER_SEC / 1000);
  while (std::clock() < end) {
  }
}

TEST_F(EngineTest, TheFrameMeterNamesWhatTheSlowestFrameDid) {
  FrameMeter meter([] { return "at home"; });
  const Tracked listener;
  World->In(Phase::Tweens).Add(&listener, [] {
    const FrameMeter::Part loading(FrameMeter::Work::Assets, "garden");
    Work(20);
    const FrameMeter::Part server(FrameMeter::Work::Server, "a request");
    Work(20);
  });
  World->Step(0.1f);
  World->In(Phase::Tweens).Clear();
  for (int i = 0; i < 3; ++i) World->Step(0.1f);

  const std::string report = meter.Report();
  const std::string slowest = report.substr(report.find("  game "), report.find('\n', report.find("  game ")));
  EXPECT_THAT(report, testing::StartsWith("3 frames: "));
  EXPECT_THAT(slowest, AllOf(HasSubstr("at home"), HasSubstr("garden"), HasSubstr("a request")));
  EXPECT_THAT(slowest, Not(HasSubstr("Tweens"))) << "the phase itself did nothing";
  EXPECT_THAT(meter.Report(), testing::StartsWith("0 frames: "));
}

}  // namespace
