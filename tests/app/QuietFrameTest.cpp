#include "app/debug/autoplay/AutoPlayer.h"
#include "engine/input/Script.h"
#include "engine/input/Touches.h"
#include "engine/sound/Sounds.h"
#include "player/GlobalSaveData.h"
#include "support/Allocations.h"
#include "support/WholeGameTest.h"

namespace {

class QuietFrameTest : public WholeGameTest {
 protected:
  // Counts over ten seconds, after a warm-up of ten seconds in which buffers may grow.
  int CountFramesThatAllocate() {
    constexpr int frames = 600;
    int count = 0;
    for (int frame = -frames; frame < frames; ++frame) {
      const Allocations allocations;
      World->Step(Engine::Script::Frame);
      Engine::Drawing::Current().Collect();
      count += frame >= 0 && allocations.Count() > 0;
    }
    return count;
  }
};

TEST_F(QuietFrameTest, AnIdleLevelDoesNotAllocate) {
  // A special piece plays an idle animation every five to ten seconds; its first and last frames may allocate.
  constexpr int idleAnimationFrames = 3 * 3 * 2;
  World->Get<Engine::Sounds>().isSilent = true;  // music is streamed in real time
  ASSERT_TRUE(Begin());
  for (BoosterData* booster :
       {&GlobalSaveData::RocketBooster, &GlobalSaveData::BombBooster, &GlobalSaveData::ColorBlasterBooster}) {
    booster->isUnlocked = booster->isSelected = true;
    booster->boosterCount = 1;
  }
  ASSERT_TRUE(StartLevel("DL14"));
  EXPECT_LE(CountFramesThatAllocate(), idleAnimationFrames) << "with special pieces that glow";

  const std::vector<Vec2Int> link = AutoPlayer::FindLongestLink();
  Engine::Touches::Current().Press(AutoPlayer::PlaceOf(link.front()));
  for (const Vec2Int cell : link) {
    World->Run(0.1);
    Engine::Touches::Current().Move(AutoPlayer::PlaceOf(cell));
  }
  EXPECT_LE(CountFramesThatAllocate(), idleAnimationFrames) << "with a link in hand";
}

}  // namespace
