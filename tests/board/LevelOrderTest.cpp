/*
 * Checks which level a number leads to and what is prepared when it starts. Tests write the static
 * RemoteConfigs, call LoadLevels to have them read, and then start a level through Start or
 * StartEndless, which return its id. Further cases cover the handover from one level to the next,
 * spawned pieces, random colours, added missions and pool sizes.
 */
#include <set>

#include "board/LevelTest.h"
#include "board/pool/PoolDataCalculator.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/EndlessLeagueManager.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class LevelOrderTest : public LevelTest {
 protected:
  // These values are static and would otherwise carry over into the next test.
  ~LevelOrderTest() override {
    EndlessLeagueSaveData::_savedEndlessLeagueData = nullptr;
    EndlessLeagueSaveData::_hasJoinedEndlessLeague = false;
    PoolDataCalculator::LastCalculatedPoolDataContainer = PoolDataContainer();
  }
  std::string Start(int number) {
    GlobalSaveData::_level = number;
    Levels().CreateLevel();
    return Levels().CurrentLevel()->id;
  }
  // The ordinary level number stays 1, so a different result can come only from the league index.
  std::string StartEndless(int number) {
    GlobalSaveData::_endlessLeagueLevelIndex = number;
    return Start(1);
  }
};

TEST_F(LevelOrderTest, LevelsFollowTheirOrder) {
  RemoteConfigs::LevelOrder = " DL3,DL1,,DL999 ";
  Levels().LoadLevels();
  EXPECT_EQ(Levels().GetLevelCount(), 2);
  // Numbers wrap over the two valid entries: 3 gives index 2 % 2 = 0, while 0 and -4 count
  // backwards to indices -1 and -5, which both land on DL1.
  const std::map<int, std::string> expected{{1, "DL3"}, {2, "DL1"}, {3, "DL3"}, {0, "DL1"}, {-4, "DL1"}};
  for (const auto& [number, id] : expected) EXPECT_EQ(Start(number), id) << number;

  // Neither id is known, so the order falls back to one in which DL2 is second, with a single
  // error.
  RemoteConfigs::LevelOrder = "A,B";
  Levels().LoadLevels();
  EXPECT_EQ(Start(2), "DL2");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("LevelOrder")));
}

TEST_F(LevelOrderTest, RemoteLevelsReplaceThoseOfTheGame) {
  RemoteConfigs::LevelOrder = "DL1,DL2,New";
  RemoteConfigs::LevelOverrideConfig =
      R"([{"i":"DL1","s":"1,1","mo":7,"me":"X","cR":"1"}, {"i":"DL2","s":"1,1","me":"999999999/X","cR":"1"}, 5,
          {"s":"1,1"}, {"i":"New","s":"1,2","me":"2/X","cR":"1"}])";
  Levels().LoadLevels();
  // Each broken entry costs one error and does not stop the valid ones after it. DL2 keeps its 8 x
  // 11 board because its replacement is rejected.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("999999999"), HasSubstr("object"), HasSubstr("no id")));
  EXPECT_EQ(Start(1), "DL1");
  EXPECT_EQ(Levels().CurrentLevel()->RemainingMoveCount(), 7);
  EXPECT_EQ(Start(2), "DL2");
  EXPECT_EQ(Levels().CurrentLevel()->boardSize, (Vec2Int{8, 11}));
  EXPECT_EQ(Start(3), "New");

  RemoteConfigs::LevelOverrideConfig = "nonsense";
  Levels().LoadLevels();
  // New is still known from the earlier load, so a config that cannot be parsed leaves three
  // levels.
  EXPECT_EQ(Levels().GetLevelCount(), 3);
  EXPECT_EQ(TakeErrors().size(), 1u);

  Levels().CreateLevel("Unknown");
  EXPECT_EQ(Levels().CurrentLevel()->id, "New");
  EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(LevelOrderTest, TheEndlessLeague) {
  RemoteConfigs::LevelOrder = "DL1,DL2,DL3,DL4";
  Levels().LoadLevels();
  EndlessLeagueSaveData::_hasJoinedEndlessLeague = true;
  EXPECT_EQ(StartEndless(1), "DL3");  // from the middle on, round and round
  // The middle of four levels is index 2, so place 3 gives (2 + 2) % 4 = 0. Place 0 is treated
  // like place 1.
  EXPECT_EQ(StartEndless(3), "DL1");
  EXPECT_EQ(StartEndless(0), "DL3");

  // Three normal, one hard and one very hard level: the hard one comes third, and the sixth place is never reached.
  RemoteConfigs::LevelOverrideConfig = R"([{"i":"V","d":"VH","s":"1,1","me":"X","cR":"1"}])";
  Levels().LoadLevels();
  EndlessLeagueSaveData::_savedEndlessLeagueData =
      std::make_shared<EndlessLeagueData>(EndlessLeagueData{5, "DL9,No", "V,DL20,DL1,DL2,DL3"});
  Signals::Get<EndlessLeagueDataFetched>().Dispatch();
  EXPECT_EQ(StartEndless(1), "DL9");
  std::vector<std::string> cycle;
  for (int i = 2; i <= 6; ++i) cycle.push_back(StartEndless(i));
  EXPECT_EQ(cycle[2], "DL20");
  EXPECT_EQ(cycle[4], cycle[0]);
  // Without the hard level and the repeat at the end, one round of normal levels remains, in an
  // order that is left open.
  cycle.erase(cycle.begin() + 2);
  cycle.pop_back();
  EXPECT_THAT(cycle, testing::UnorderedElementsAre("DL1", "DL2", "DL3"));
}

TEST_F(LevelOrderTest, TweensAndDelayedCallsEndBeforeTheirLevelIsReplaced) {
  RemoteConfigs::LevelOrder = "DL1,DL2";
  Levels().LoadLevels();
  Start(1);
  const int old = LevelManager::LevelUniqueId;
  std::vector<std::string> ended;
  const auto note = [&](const std::string& what) {
    EXPECT_EQ(LevelManager::LevelUniqueId, old);
    ended.push_back(what + " " + Levels().CurrentLevel()->id);
  };
  // Each callback starts the next one only when it runs, so replacing the level has to go on
  // ending them until nothing tied to the old id is left. Start(2) sets them off early, while the
  // old level is still the current one.
  Engine::Tweens::Call(9, &Levels(), [&] {
    note("tween");
    MicroDelayedCall::DelayedCall(9,
                                  Action<>(&Levels(),
                                           [&] {
                                             note("call");
                                             Engine::Tweens::Call(9, &Levels(), [&] { note("last"); }).SetId(old);
                                           }),
                                  false, old, true);
  }).SetId(old);
  Start(2);
  EXPECT_THAT(ended, ElementsAre("tween DL1", "call DL1", "last DL1"));
  EXPECT_EQ(LevelManager::LevelUniqueId, old + 1);
}

TEST_F(LevelOrderTest, ColumnsSpawnByTheirRules) {
  // Excluding 1001 to 1004 leaves only 1005 for XA, which makes a random cell predictable.
  RemoteConfigs::LevelOverrideConfig =
      R"([{"i":"DL1","s":"2,2","mo":9,"mi":"2_SB","me":"XA,3/X","dW":"B:1","ex":"G,R:2,XA,G:0_","cR":"1,SB:1","eR":"2/1001,1002,1003,1004"}])";
  Levels().LoadLevels();
  Start(1);
  EXPECT_EQ(Levels().CurrentLevel()->GetBoardCellMeta(0, 0)->pieceId, 1005);
  std::vector<std::pair<int, int>> spawned;
  for (const int column : {0, 0, 0, 0, 0, 1}) {
    int health = 0;
    const Shared<PieceMeta> piece = Levels().GetNextPieceMeta(column, health);
    spawned.emplace_back(piece->ItemId(), health);
  }
  using P = std::pair<int, int>;
  // The four extra pieces come first, in their order: R:2 brings health 2, and G:0_ still gets
  // health 1. Then the default weights give 1003, and column 1 follows its own rule.
  EXPECT_THAT(spawned, ElementsAre(P{1001, 1}, P{1004, 2}, P{1005, 1}, P{1001, 1}, P{1003, 1}, P{1018, 2}));
}

TEST_F(LevelOrderTest, ARandomGroupHasOneColourAlsoInCagesAndIsNotPurpleByItself) {
  RemoteConfigs::LevelOverrideConfig =
      R"([{"i":"DL1","s":"1,3","mi":"2_B","me":"2/XB,OCa@{\"pieceType\":3}","dW":"B:1","cR":"1"}])";
  Levels().LoadLevels();
  std::set<int> colors;
  // If the four colours are equally likely, sixty starts miss one of them about once in eight
  // million runs.
  for (int attempt = 0; attempt < 60; ++attempt) {
    Start(1);
    const auto& cells = Levels().CurrentLevel()->boardCellMetas;
    EXPECT_EQ(cells[1]->pieceId, cells[0]->pieceId);
    EXPECT_EQ(dynamic_cast<const CageObstacleExtra&>(*cells[2]->extra).itemType, cells[0]->pieceId);
    colors.insert(*cells[0]->pieceId);
  }
  EXPECT_THAT(colors, ElementsAre(1001, 1002, 1003, 1004));
}

TEST_F(LevelOrderTest, GeneratedShieldsBecomeAMissionIfASlotIsFree) {
  RemoteConfigs::LevelOverrideConfig = R"([{"i":"DL1","s":"1,1","mi":"1_OCM,1_BSP","me":"X","cR":"1"},
                                           {"i":"DL2","s":"1,1","mi":"1_BSP,5_SBu","me":"X","cR":"1"},
                                           {"i":"DL3","s":"1,1","mi":"1_BSP,1_R,1_G,1_B","me":"X","cR":"1"}])";
  Levels().LoadLevels();
  // Four missions are the limit. In DL1 the shields 2001 and 2002 are added; DL2 already asks for
  // 2001, which is not listed twice; DL3 has no slot left.
  const std::vector<int> expected[] = {{3018, 1024, 2001, 2002}, {1024, 2001}, {1024, 1004, 1001, 1003}};
  for (int number = 1; number <= 3; ++number) {
    Start(number);
    EXPECT_EQ(Levels().CurrentLevel()->MissionTargetIdsOnInitial, expected[number - 1]);
  }
}

TEST_F(LevelOrderTest, PoolsAreSizedForTheBusiestOfTheNextThreeLevels) {
  RemoteConfigs::LevelOrder = "A,B,C,D";
  RemoteConfigs::LevelOverrideConfig = R"([
      {"i":"A","s":"2,5","me":"4/OB,5/BSP,OCa@{\"pieceType\":3001}","cR":"1,1"},
      {"i":"B","s":"2,5","me":"7/OB,3/X","ex":"EP,EP:1,what_EP","cR":"1,LBu:1"},
      {"i":"C","s":"1,11","me":"2/PBR,9/PBB","cR":"1"},
      {"i":"D","s":"1,20","me":"20/OB","cR":"1"}])";
  Levels().LoadLevels();
  Start(1);
  const PoolDataContainer& sizes = PoolDataCalculator::LastCalculatedPoolDataContainer;
  // The greatest need of a single level counts, not the sum: 7 boxes come from B, while the 20 of
  // D, the fourth level, are ignored. The three EP come from extra pieces and the bulb from a
  // column rule. A kind that no level uses still has an entry, with 0.
  const std::map<std::string, int> expected{{"BoxObstacle", 7},    {"GenericShield", 1},    {"ExplosivePiece", 3},
                                            {"LightBulbPiece", 1}, {"PaintBucketPiece", 9}, {"VaultObstacle", 0}};
  for (const auto& [kind, count] : expected)
    EXPECT_EQ(sizes.GetTypePoolInformations().at(kind).initialGenerationCount, count) << kind;
  EXPECT_EQ(sizes.GetSpineTypePoolInformations().at(SpineAnimationType::PaintBucket).initialGenerationCount, 2);
  EXPECT_EQ(sizes.GetSpineTypePoolInformations().at(SpineAnimationType::BubbleSpawner).initialGenerationCount, 5);
}

}  // namespace
