#include <iostream>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/play/BoardManager.h"
#include "engine/draw/Drawing.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "support/WholeGameTest.h"

namespace {

class SoakTest : public WholeGameTest {
 protected:
  void SetUp() override { ASSERT_TRUE(Begin()); }

  // Plays a level, starting and ending on the home screen.
  void PlayOneLevel() {
    // Both halves of the run must play the same levels, or later ones would need larger pools.
    if (GlobalSaveData::Level() > 20) GlobalSaveData::SetLevelForDebug(3);
    ASSERT_TRUE(TapIntoLevel());
    const BoardState end = AutoPlayer(*World).Play();
    Engine::Drawing::Current().Collect();  // as a window would
    if (end == BoardState::GameSuccess) {
      ASSERT_TRUE(WaitFor("GameSuccessPanel"));
      Do("tap continue");
    } else {
      ASSERT_TRUE(WaitFor("OutOfMovePanel"));
      while (IsOpen("OutOfMovePanel")) Do("tap OutOfMovePanel/close");  // past what would be lost
      ASSERT_TRUE(WaitFor("GameFailPanel"));
      Do("tap GameFailPanel/popup/close");
      GlobalSaveData::SetLevelForDebug(GlobalSaveData::Level() +
                                       1);  // otherwise one hard level would be played all the time
    }
    ASSERT_TRUE(WaitFor("MenuPanel"));
    World->Run(3);
  }
};

// Pools grow to what the largest level needs, so the second half of the time is compared with the first.
TEST_F(SoakTest, TwoHoursThroughMenuAndLevels) {
  constexpr double Hour = 3600;
  int played = 0;
  const auto playFor = [&](double seconds) {
    for (const double end = Time::Now() + seconds; Time::Now() < end && !HasFatalFailure();) {
      PlayerHealthSaveData::SetPlayerHealth(5);
      PlayOneLevel();
      if (++played == 20) std::cout << Traces::Of(*World).Bytes / 1000 << " kB allocated after twenty levels\n";
    }
    const Traces traces = Traces::Of(*World);
    std::cout << played << " levels played: " << traces.Objects << " objects, " << traces.Bytes / 1000 << " kB\n";
    return traces;
  };
  const Traces first = playFor(Hour), second = playFor(Hour);
  EXPECT_LE(second.Objects, first.Objects * 21 / 20);
  EXPECT_LE(second.Bytes, first.Bytes * 21 / 20);
  EXPECT_EQ(second.Listeners, first.Listeners);
}

}  // namespace
