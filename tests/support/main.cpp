#include <gmock/gmock.h>

#include <cstdlib>

#include "board/grid/BoardAudit.h"
#include "support/RecordedAnalytics.h"
#include "support/ScreenAudit.h"

// Leaks inside the graphics driver and the sound server's library are not the game's.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri\nleak:libLLVM\nleak:libpulse\n"; }

extern "C" const char* __ubsan_default_options() { return "print_stacktrace=1"; }

// A failed ASSERT in a helper ends the whole test, which would go on without what the helper should have prepared.
struct EndTestOnFatalFailure : testing::EmptyTestEventListener {
  void OnTestPartResult(const testing::TestPartResult& result) override {
    if (result.fatally_failed() && !std::current_exception()) throw testing::AssertionException(result);
  }
};

int main(int argc, char** argv) {
  // Tests need neither a screen nor a sound card.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  setenv("LC_ALL", "C", 1);  // or players in some countries would be asked for their consent
  testing::InitGoogleMock(&argc, argv);
  BoardAudit::IsOn = true;
  ScreenAudit::Install();
  RecordedAnalytics::InstallPlatform();
  testing::UnitTest::GetInstance()->listeners().Append(new EndTestOnFatalFailure);  // must be the last one
  return RUN_ALL_TESTS();
}
