#include "app/config/RemoteConfigs.h"
#include "board/grid/BoardAudit.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/specials/ColorBlasterController.h"
#include "board/specials/SpecialPieceControllerFactory.h"
#include "board/specials/SpecialPieceManager.h"
#include "engine/base/Random.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "support/BoardTest.h"

using Game::SpecialPiece::SpecialComboPieceType;
using testing::ElementsAre;
using testing::UnorderedElementsAreArray;

namespace {

using Cells = std::vector<Vec2Int>;
const std::vector<PieceType> AllColors{PieceType::Green, PieceType::Yellow, PieceType::Blue, PieceType::Red,
                                       PieceType::Purple};

class SpecialsTest : public BoardTest {
 protected:
  struct Hit {
    Vec2Int Place;
    double Time;
    DamageType Type;
    int Id;
  };

  SpecialsTest() {
    Signals::Get<ItemExploded>().AddListener(&_listener, [this](int, int id, DamageType type, Vec3 position) {
      if (type != DamageType::Tap)
        Hits.push_back({BoardUtils::WorldPositionToBoardCellLocation(position), Time::Now() - _start, type, id});
    });
  }

  void Tap(int x, int y) {
    Hits.clear();
    _start = Time::Now();
    SpecialPieceManager::Activate(PieceAt(x, y), true, true, ++_turn, -1);
  }

  std::vector<Hit> Hits;

 private:
  struct Listener : Tracked {
  } _listener;
  double _start = 0;
  int _turn = 0;
};

TEST_F(SpecialsTest, EachHitsItsCellsInTimeUnderOneDamageId) {
  const struct {
    const char* What;
    std::vector<std::string> Rows;
    Vec2Int Tapped;
    DamageType Type;
    std::vector<std::pair<double, Cells>> Steps;
  } cases[] = {
      {"a row, past a hole",
       {"GRGRGR", "RGhG#G", "GRGRGR"},
       {2, 1},
       DamageType::SpecialPieceRocketHorizontal,
       {{0, {{1, 1}, {3, 1}}}, {0.1, {{0, 1}}}, {0.2, {{5, 1}}}}},
      {"a column from below",
       {"GR", "RG", "GR", "vG"},
       {0, 0},
       DamageType::SpecialPieceRocketVertical,
       {{0, {{0, 1}}}, {0.1, {{0, 2}}}, {0.2, {{0, 3}}}}},
      {"a corner",
       {"GRGR", "RGRG", "GRGR", "bGRG"},
       {0, 0},
       DamageType::SpecialPieceBomb,
       {{0.1, {{0, 1}, {1, 0}, {1, 1}}}, {0.18, {{0, 2}, {1, 2}, {2, 0}, {2, 1}, {2, 2}}}}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.What);
    Build(test.Rows, AllColors);
    const int lastId = Level::DamageID;
    Tap(test.Tapped.x, test.Tapped.y);
    World->Run(0.5);
    std::size_t next = 0;
    for (const auto& [time, cells] : test.Steps) {
      Cells hit;
      for (; next < Hits.size() && Hits[next].Time < time + 0.05; ++next) {
        hit.push_back(Hits[next].Place);
        EXPECT_NEAR(Hits[next].Time, time, 0.035);
        EXPECT_EQ(Hits[next].Type, test.Type);
        EXPECT_EQ(Hits[next].Id, lastId + 1);
      }
      EXPECT_THAT(hit, UnorderedElementsAreArray(cells)) << time;
    }
    EXPECT_EQ(next, Hits.size());
    EXPECT_TRUE(Settle());
  }
}

TEST_F(SpecialsTest, ARocketWithNothingToHitEndsAllTheSame) {
  Build({"G#G", "#h#", "GGG"}, AllColors);
  Tap(1, 1);
  EXPECT_TRUE(Settle());
  EXPECT_TRUE(BoardUtils::GetAllSpecialPiecesInBoard().empty());
}

TEST_F(SpecialsTest, ABlasterAimsFasterAndFasterAndHitsAllAtOnce) {
  std::vector<double> beams;
  struct Listener : Tracked {
  } listener;
  const double start = Time::Now();
  Signals::Get<ColorBlasterHitCountIncreased>().AddListener(
      &listener, [&](int, int, bool, Vec3) { beams.push_back(Time::Now() - start); });
  Build({"RBRBR", "BRGYR", "RRYGR", "RY*GP"}, {PieceType::Purple});
  Cells reds;
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (cell->Piece()->GetPieceType() == PieceType::Red) reds.push_back(cell->Location());
  Tap(2, 0);
  EXPECT_TRUE(Board().ShouldWaitStabilizationAfterSpecialPieceAction);
  EXPECT_THAT(ColorBlasterController::CurrentlyUsedPieceTypes, ElementsAre(PieceType::Red));
  ASSERT_TRUE(Settle());

  ASSERT_EQ(beams.size(), reds.size());
  EXPECT_NEAR(beams[0], 1.15, 0.04);
  double delay = 0.15;
  for (std::size_t i = 1; i < beams.size(); ++i) EXPECT_NEAR(beams[i] - beams[i - 1], delay *= 0.98, 0.025);
  ASSERT_EQ(Hits.size(), reds.size());
  Cells hit;
  for (const Hit& each : Hits) {
    hit.push_back(each.Place);
    EXPECT_EQ(each.Type, DamageType::SpecialPieceColorBlaster);
    EXPECT_EQ(each.Id, Hits[0].Id);
    EXPECT_EQ(each.Time, Hits[0].Time);
  }
  EXPECT_THAT(hit, UnorderedElementsAreArray(reds));
  EXPECT_TRUE(ColorBlasterController::CurrentlyUsedPieceTypes.empty());
}

TEST_F(SpecialsTest, TheTwoStrongestThatTouchMakeTheCombination) {
  const struct {
    std::vector<std::string> Rows;  // the middle one is tapped
    bool ConsumesAll;
    SpecialComboPieceType Type;
    Cells Pieces;
  } cases[] = {
      {{"GRGRG", "RhbRG", "GRpRG"}, false, SpecialComboPieceType::PropellerWithBomb, {{2, 1}, {1, 1}, {2, 0}}},
      {{"GRGRG", "GbvbG", "GRGRG"}, false, SpecialComboPieceType::BombWithBomb, {{2, 1}, {1, 1}, {3, 1}}},
      {{"GRGRG", "GRhhb", "GRGRG"}, false, SpecialComboPieceType::RocketWithRocket, {{2, 1}, {3, 1}}},
      {{"GRGRG", "GRhhb", "GRGRG"}, true, SpecialComboPieceType::RocketWithBomb, {{2, 1}, {3, 1}, {4, 1}}},
  };
  struct Listener : Tracked {
  } listener;
  SpecialComboPieceType told = {};
  Cells pieces;
  Signals::Get<SpecialComboPiecesConsumed>().AddListener(
      &listener, [&](const std::vector<Ref<Piece>>& list, SpecialComboPieceType type, Vec3) {
        told = type;
        pieces = Places(list);
      });
  for (const auto& test : cases) {
    SCOPED_TRACE(test.Rows[1]);
    RemoteConfigs::ComboConsumesAllSpecials = test.ConsumesAll;
    Build(test.Rows, AllColors);
    Tap(2, 1);
    EXPECT_EQ(told, test.Type);
    EXPECT_EQ(pieces, test.Pieces);
    EXPECT_TRUE(Settle());
    EXPECT_TRUE(BoardUtils::GetAllSpecialPiecesInBoard().empty());
  }
  RemoteConfigs::ComboConsumesAllSpecials = false;
}

TEST_F(SpecialsTest, OnlyABombFromAPropellerHasItsRadius) {
  Build({"GRG", "GbG", "GRG"});
  SpecialPieceController& bomb = SpecialPieceControllerFactory::GetController(PieceType::Bomb);
  RemoteConfigs::BombExplosionNerfActive = true;
  EXPECT_EQ(bomb.GetBoardCellExplosionMetas({0, 0}).size(), 3u);
  RemoteConfigs::BombExplosionNerfActive = false;
  EXPECT_EQ(bomb.GetBoardCellExplosionMetas({0, 0}).size(), 8u);
}

// Whatever sets off whatever, the books are right when it is over.
TEST_F(SpecialsTest, AnyMixtureComesToRest) {
  for (int seed = 1; seed <= 25; ++seed) {
    SCOPED_TRACE(seed);
    Engine::Random().Seed(static_cast<std::uint64_t>(seed));
    std::vector<std::string> rows(7, std::string(7, ' '));
    for (std::string& row : rows)
      for (char& cell : row) cell = "GYBRPGYBRPGYBRPGYBRPvhb*pX#W"[Engine::Random().Range(0, 27)];
    Build(rows, AllColors);
    const int audits = BoardAudit::Count();
    ASSERT_TRUE(Settle());
    for (int taps = 0; taps < 20; ++taps) {
      const auto specials = BoardUtils::GetAllSpecialPiecesInBoard();
      if (specials.empty()) break;
      Tap(specials.front()->Location.x, specials.front()->Location.y);
      World->Run(0.3);  // a second one in the middle of the first
      if (const auto others = BoardUtils::GetAllSpecialPiecesInBoard(); !others.empty())
        if (const Piece& other = *others.back(); other.PieceState == PieceState::Stationary)
          SpecialPieceManager::Activate(*others.back(), true, true, 1000 + taps, -1);
      ASSERT_TRUE(Settle()) << taps;
    }
    EXPECT_GT(BoardAudit::Count(), audits);
    if (HasFailure()) return;
  }
}

}  // namespace
