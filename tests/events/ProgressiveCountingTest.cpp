/*
 * Plays small boards and compares what the mission counters report with the pieces that really
 * exploded. One counter per mission type listens to the same board, and a separate listener on the
 * explosion signal provides the expected numbers. Each case builds a fresh board around two chosen
 * items, clears the tallies, draws a link and waits for the board to come to rest.
 */
#include "board/grid/BoardGeometry.h"
#include "board/items/DamageType.h"
#include "board/pieces/Piece.h"
#include "engine/data/EnumWords.h"
#include "events/progressive/MissionItemCounter.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "support/LevelRows.h"
#include "support/PlayTest.h"

namespace {

// Counts the items of every mission type side by side, and the pieces that the goals of a level would count.
class ProgressiveCountingTest : public PlayTest, public Tracked {
 protected:
  using Counts = std::map<std::string, int>;

  ProgressiveCountingTest() {
    for (const int type : {6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 1001, 1002, 1003, 1004, 1005}) {
      // A reference into the map stays valid while further counters are added, which a growing
      // vector would not allow.
      MissionItemCounter& counter = Counters[type];
      counter.Mission = static_cast<EventMissionType>(type);
      // Types above 1000 are pieces destroyed by color; the others concern special pieces and have
      // their own tally.
      counter.OnCounted.Add(this, [this, type](Vec3, int, int amount, bool) {
        (type > 1000 ? Colors : Specials)[NameOf(type)] += amount;
      });
    }
    Signals::Get<ItemExploded>().AddListener(this, [this](int itemId, int, DamageType, Vec3) {
      // The ids of the colored pieces are the same numbers as their missions, 1001 to 1005, so
      // both tallies share their names and can be compared directly.
      if (itemId >= 1001 && itemId <= 1005) ++Exploded[NameOf(itemId)];
    });
  }
  static std::string NameOf(int type) { return Engine::EnumName(static_cast<EventMissionType>(type)); }

  // The two given items stand at (2, 2) and (3, 2).
  void StartWith(const std::string& pair) {
    _pair = pair;
    // Rows are listed from the top, so the fourth of six is y = 2 and the yellow row is y = 0.
    Start(LevelFromRows(
        {"R G B R G B", "G B R G B R", "B R G B R G", "R G " + pair + " G B", "G B R G B R", "Y Y Y Y Y Y"}, "900_R",
        "R:1,G:1,B:1"));
    ASSERT_TRUE(Wait());
    // Has to follow the wait, so that nothing from the start of the level is counted.
    Colors = Specials = Exploded = {};
  }
  void Play(const std::vector<Vec2Int>& cells) {
    Player->Draw(cells);
    World->Run(0.2);
    ASSERT_TRUE(Wait());
    World->Run(1);
    // Two empty tallies would be equal, and a link that did nothing would pass the comparisons.
    EXPECT_FALSE(Exploded.empty()) << _pair;
  }

  std::map<int, MissionItemCounter> Counters;
  Counts Colors, Specials, Exploded;

 private:
  std::string _pair;
};

TEST_F(ProgressiveCountingTest, EveryDestroyedPieceCountsOnceForItsColor) {
  // Needed for the pairs below, where one link joins two special pieces.
  RemoteConfigs::AreSpecialPiecesLinkable = true;
  const std::vector<std::string> specials = {"RV", "RH", "Bo", "Pr", "CBG"};
  for (std::size_t first = 0; first < specials.size(); ++first) {
    ASSERT_NO_FATAL_FAILURE(StartWith(specials[first] + " R"));
    Play({{2, 2}});
    EXPECT_EQ(Colors, Exploded) << specials[first];
    // Begins at the first piece itself, so equal pairs are included and no pair is played twice: 5
    // + 4 + 3 + 2 + 1 = 15 boards.
    for (std::size_t second = first; second < specials.size(); ++second) {
      ASSERT_NO_FATAL_FAILURE(StartWith(specials[first] + " " + specials[second]));
      Play({{2, 2}, {3, 2}});
      EXPECT_EQ(Colors, Exploded) << specials[first] << " with " << specials[second];
    }
  }
  for (const char* pair : {"RB R", "R RB"}) {
    ASSERT_NO_FATAL_FAILURE(StartWith(pair));
    Play({{2, 2}, {3, 2}});
    EXPECT_EQ(Colors, Exploded) << pair;
  }

  ASSERT_NO_FATAL_FAILURE(StartWith("R R"));
  // The piece is changed without an explosion, so the expected count is written out instead of
  // being compared with Exploded.
  BoardUtils::TryGetBoardCellFromLocation({2, 2})->Piece()->PieceTypeIsChangedByBoosters(false);
  EXPECT_EQ(Colors, (Counts{{"DestroyRedPiece", 1}})) << "a start booster";
}

TEST_F(ProgressiveCountingTest, SpecialPiecesCountForTheirOwnMissions) {
  const std::pair<std::string, std::string> cases[] = {
      {"RH", "Rocket"}, {"Bo", "Bomb"}, {"CBG", "ColorBlaster"}, {"Pr", "Propeller"}};
  for (const auto& [code, name] : cases) {
    ASSERT_NO_FATAL_FAILURE(StartWith(code + " R"));
    Play({{2, 2}});
    int destroyed = 0;
    for (const auto& [color, count] : Exploded) destroyed += count;
    // Using the piece counts once, and everything its blast destroys counts for the second
    // mission, whatever the color.
    EXPECT_EQ(Specials, (Counts{{"Use" + name, 1}, {"DestroyWith" + name, destroyed}}));
  }

  ASSERT_NO_FATAL_FAILURE(StartWith("Bo R"));
  // Links the whole yellow row. Six pieces make one rocket, and the bomb stays unused on the
  // board.
  Play({{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {5, 0}});
  EXPECT_EQ(Specials, (Counts{{"CreateRocket", 1}}));
  EXPECT_EQ(Colors, (Counts{{"DestroyYellowPiece", 6}}));

  // The two pieces are the bomb from the start and the rocket just made; together with the 3 moves
  // they are the basis of the bonuses.
  Board().MoveLeftCountOnMissionCompleted = 3;  // and two special pieces
  for (const auto& [type, bonus] : {std::pair{1004, 25}, {7, 3}, {12, 5}, {15, 50}})
    EXPECT_EQ(Counters[type].FinishingBonus(), bonus) << type;
}

}  // namespace
