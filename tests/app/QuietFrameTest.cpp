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
  // In ten seconds, after as many in which what idles may grow to its size.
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

TEST_F(QuietFrameTest, ALevelAllocatesNothingWhileThePlayerThinks) {
  // A special piece stirs every five to ten seconds; the frames in which that begins and ends are not quiet.
  constexpr int stirs = 3 * 3 * 2;
  World->Get<Engine::Sounds>().isSilent = true;  // music is read by the clock on the wall
  ASSERT_TRUE(Begin());
  for (BoosterData* booster :
       {&GlobalSaveData::RocketBooster, &GlobalSaveData::BombBooster, &GlobalSaveData::ColorBlasterBooster}) {
    booster->isUnlocked = booster->isSelected = true;
    booster->boosterCount = 1;
  }
  ASSERT_TRUE(StartLevel("DL14"));
  EXPECT_LE(CountFramesThatAllocate(), stirs) << "with special pieces that glow";

  const std::vector<Vec2Int> link = AutoPlayer::FindLongestLink();
  Engine::Touches::Current().Press(AutoPlayer::PlaceOf(link.front()));
  for (const Vec2Int cell : link) {
    World->Run(0.1);
    Engine::Touches::Current().Move(AutoPlayer::PlaceOf(cell));
  }
  EXPECT_LE(CountFramesThatAllocate(), stirs) << "with a link in hand";
}

}  // namespace
