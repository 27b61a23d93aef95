#include <gmock/gmock.h>

#include "board/grid/BoardAudit.h"

// What the graphics driver keeps for itself is not the game's.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri\nleak:libLLVM\n"; }

int main(int argc, char** argv) {
  testing::InitGoogleMock(&argc, argv);
  BoardAudit::IsOn = true;
  return RUN_ALL_TESTS();
}
