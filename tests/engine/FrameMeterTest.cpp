/*
 * Checks that the report of a frame meter names the work done in the slowest frame. The clock
 * moves only inside one listener, so the first frame takes 40 and the three after it take nothing.
 */
#include "engine/frame/FrameMeter.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

TEST_F(EngineTest, TheFrameMeterNamesWhatTheSlowestFrameDid) {
  double now = 0;  // simulated, because interrupts add to the real processor time
  FrameMeter meter([] { return "at home"; }, [&now] { return now; });
  const Tracked listener;
  World->In(Phase::Tweens).Add(&listener, [&now] {
    const FrameMeter::Part loading(FrameMeter::Work::Assets, "garden");
    now += 20;
    // Opened while the loading part is still open, and the report has to name both.
    const FrameMeter::Part server(FrameMeter::Work::Server, "a request");
    now += 20;
  });
  World->Step(0.1f);
  World->In(Phase::Tweens).Clear();
  for (int i = 0; i < 3; ++i) World->Step(0.1f);

  const std::string report = meter.Report();
  const std::string slowest = report.substr(report.find("  game "), report.find('\n', report.find("  game ")));
  EXPECT_THAT(report, testing::StartsWith("3 frames: "));
  EXPECT_THAT(slowest, AllOf(HasSubstr("at home"), HasSubstr("garden"), HasSubstr("a request")));
  EXPECT_THAT(slowest, Not(HasSubstr("Tweens"))) << "the phase itself did nothing";
  // Reporting starts a new count, so a second report finds no frames.
  EXPECT_THAT(meter.Report(), testing::StartsWith("0 frames: "));
}

}  // namespace
