/*
 * Checks the running state of a level: which pieces its weights yield, and how its missions count
 * and end. Tests adjust the record from Small, turn it into the current level with Play, and then
 * act on it through signals or direct calls. Draw replaces chance with evenly spread samples, so
 * the weights can be compared as exact counts.
 */
#include "board/LevelTest.h"
#include "board/items/DamageType.h"
#include "board/level/BonusLevel.h"
#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "player/GlobalSaveData.h"

using testing::ElementsAre;

namespace {

class LevelPlayTest : public LevelTest {
 protected:
  // Samples the weights at even steps, so that each piece comes exactly as often as its weight says.
  std::map<int, int> Draw(const Level& level, int column, int count) {
    std::vector<double> draws;
    // The added half puts each sample in the middle of its step. With weights 10 and 5, the first
    // 20 of 30 samples lie below 10 / 15 and give green. Counts are exact when the steps fit the
    // weights, as 30 fits 15.
    for (int i = 0; i < count; ++i) draws.push_back((i + 0.5) / count);
    Engine::Random().Replay(draws);
    std::map<int, int> drawn;
    for (int i = 0; i < count; ++i) ++drawn[level.GetRandomPieceIdWithWeights(column)];
    return drawn;
  }
  void Explode(int item) { Signals::Get<ItemExploded>().Dispatch(item, 1, DamageType::Link, Vec3()); }
  std::vector<int> Counts() {
    std::vector<int> counts;
    for (const auto& mission : Levels().CurrentLevel()->missions) counts.push_back(mission->count);
    return counts;
  }
};

constexpr int Green = 1001, Yellow = 1002, Blue = 1003, Red = 1004;
using Drawn = std::map<int, int>;

TEST_F(LevelPlayTest, APieceStopsComingOnceItsMissionHasEnough) {
  LevelJson json = Small();
  json.defaultPieceWeights = "G:10,Y:5:1";
  json.missions = "3_Y";
  json.extraPieces = "Y_";
  json.columnRules = "1,Y:1:1";
  const Ref<Level> level = Play(json);
  // Only the scripted yellow counts so far, one of the three wanted, so yellow keeps its third of
  // the draws.
  EXPECT_EQ(Draw(*level, 0, 30), (Drawn{{Green, 20}, {Yellow, 10}}));
  EXPECT_EQ(Draw(*level, 1, 30), (Drawn{{Yellow, 30}}));
  EXPECT_TRUE(level->HasMissionWillZero());
  level->RandomPieceGenerated(Yellow);  // two, including the scripted one
  EXPECT_EQ(Draw(*level, 0, 30), (Drawn{{Green, 20}, {Yellow, 10}}));
  level->RandomPieceGenerated(Yellow);
  EXPECT_EQ(Draw(*level, 0, 30), (Drawn{{Green, 30}}));
  EXPECT_EQ(Draw(*level, 1, 30), (Drawn{{Green, 30}}));  // nothing of its own is left
  EXPECT_FALSE(level->HasMissionWillZero());
}

TEST_F(LevelPlayTest, Weights) {
  LevelJson json = Small();
  // A column whose only weight is 0 falls back to the default weights; when those are empty too,
  // the result is -1.
  json.columnRules = "G:0,1";
  EXPECT_EQ(Draw(*Play(json), 0, 30), (Drawn{{Green, 10}, {Blue, 10}, {Red, 10}}));
  json.defaultPieceWeights = "";
  EXPECT_EQ(Draw(*Play(json), 0, 3), (Drawn{{-1, 3}}));

  json.defaultPieceWeights = "G:1";
  json.loseStreakPieceWeights = "3/R:1";
  // The part after the bar replaces the column's weights once the streak reaches 3; two losses
  // change nothing.
  json.columnRules = "1,B:1|Y:1";
  for (const auto& [streak, first, second] : {std::tuple{2, Green, Blue}, {3, Red, Yellow}}) {
    GlobalSaveData::_loseStreakCount = streak;
    const Ref<Level> level = Play(json);
    EXPECT_EQ(level->IsLoseProtectionActivated(), streak == 3);
    EXPECT_EQ(Draw(*level, 0, 1), (Drawn{{first, 1}}));
    EXPECT_EQ(Draw(*level, 1, 1), (Drawn{{second, 1}}));
  }
}

TEST_F(LevelPlayTest, CollectedItemsCountForTheLastMissionThatWantsThem) {
  LevelJson json = Small();
  json.missions = "2_R,1_BPA";
  const Ref<Level> level = Play(json);
  Explode(Red);
  // Both missions accept red, and the later one is served first. Once it stands at 0, reds go to
  // the first mission and blue no longer counts.
  EXPECT_THAT(Counts(), ElementsAre(2, 0));
  Explode(Blue);
  Explode(Red);
  EXPECT_FALSE(level->IsAllMissionsCompleted());
  Levels().IncreaseMissionCompleteBlockRequestCount();
  Explode(Red);
  EXPECT_THAT(Counts(), ElementsAre(0, 0));
  EXPECT_FALSE(level->IsAllMissionsCompleted());  // a spawner is still on the board
  Levels().DecreaseMissionCompleteBlockRequestCount();
  // One decrease more than there were increases must not leave the level blocked.
  Levels().DecreaseMissionCompleteBlockRequestCount();
  EXPECT_FALSE(Levels().IsMissionCompleteBlocked());
  Explode(Red);
  EXPECT_TRUE(level->IsAllMissionsCompleted());
}

TEST_F(LevelPlayTest, ABonusLevelCountsUpUntilThePlayerStops) {
  LevelJson json = Small();
  json.difficulty = "B";
  json.missions = "0_CP";
  const Ref<Level> level = Play(json);
  level->AddListeners();
  Explode(1035);
  Explode(1035);
  EXPECT_THAT(Counts(), ElementsAre(2));
  EXPECT_EQ(Levels().GetDefaultGoldGainOnLevel(), 2);
  // A count above 0 does not end a bonus level; that takes the signal below.
  EXPECT_FALSE(level->IsAllMissionsCompleted());
  Signals::Get<QuittingBonusLevel>().Dispatch();
  EXPECT_TRUE(level->IsAllMissionsCompleted());
}

TEST_F(LevelPlayTest, TheMissionOfAShieldGeneratorGoesOnWithItsShields) {
  const Shared<PieceMeta> generator = MetaManager::TryGetPieceMeta(1024);
  LevelJson json = Small();
  json.missions = "0_BSP";
  Play(json);
  Signals::Get<LevelMissionUpdateCountRequest>().Dispatch(*generator, 3);
  // The generator's own count is used up, so its mission turns into one for the shields.
  EXPECT_EQ(Levels().CurrentLevel()->missions[0]->metaId, 2001);

  json.missions = "1_BSP,2_SBu";
  Play(json);
  EXPECT_FALSE(Levels().CanFinishTargetMission(2001));
  Signals::Get<LevelMissionUpdateCountRequest>().Dispatch(*generator, 3);
  // A shield mission already exists, so the three new shields join its two and the generator's
  // count stays.
  EXPECT_THAT(Counts(), ElementsAre(1, 5));
  Explode(1024);
  // The shield mission can be finished only after the generator's count has reached 0, as more
  // shields could be added until then.
  EXPECT_TRUE(Levels().CanFinishTargetMission(2001));
}

}  // namespace
