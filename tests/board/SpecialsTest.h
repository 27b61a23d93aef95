/*
 * Fixture for tests of special pieces: it listens to exploded items and records where, when, by
 * what and under which id each was hit. Tap restarts the clock and the record and then activates a
 * piece, while TapToo adds another activation to the same record. Tests then let the board run and
 * query the hits by type or id, or call ExpectCleanBoard to settle and check for leftovers.
 */
#pragma once
#include "board/grid/BoardAudit.h"
#include "board/grid/BoardGeometry.h"
#include "board/specials/SpecialPieceManager.h"
#include "foundation/signals/BoardSignals.h"
#include "support/BoardTest.h"

// A board that records what special pieces destroy.
class SpecialsTest : public BoardTest, public Tracked {
 protected:
  using Cells = std::vector<Vec2Int>;
  static inline const std::vector<PieceType> AllColors{PieceType::Green, PieceType::Yellow, PieceType::Blue,
                                                       PieceType::Red, PieceType::Purple};
  struct Hit {
    Vec2Int Location;
    double Time;  // since the last tap
    DamageType Type;
    int Id;
  };

  SpecialsTest() {
    Signals::Get<ItemExploded>().AddListener(this, [this](int, int id, DamageType type, Vec3 position) {
      // The tap itself also reports explosions; they are left out so that only effects are
      // recorded.
      if (type != DamageType::Tap)
        Hits.push_back({BoardUtils::WorldPositionToBoardCellLocation(position), SinceTap(), type, id});
    });
  }

  // Must come before the effect that is measured, since hit times are stored relative to it and
  // cannot be corrected afterwards.
  void StartClock() {
    Hits.clear();
    _start = Time::Now();
  }
  void Tap(int x, int y) {
    StartClock();
    TapToo(x, y);
  }
  // Each activation gets a new turn number, so overlapping effects can be told apart. The -1 asks
  // for a new damage id. The cell must hold a piece.
  void TapToo(int x, int y) { SpecialPieceManager::Activate(PieceAt(x, y), true, true, ++_turn, -1); }
  // Settles the board and checks that the effects have left no reservation, open turn or mark behind.
  void ExpectCleanBoard(double atMost = 40) {
    // A failed assertion leaves just this method; the calling test goes on.
    ASSERT_TRUE(Settle(atMost));
    BoardAudit::Run();
    // Some of these boards are too small to hold a link.
    EXPECT_THAT(TakeErrors(), testing::Each(testing::StartsWith("Can't shuffle!")));
    for (const auto& cell : BoardUtils::AllBoardCells)
      EXPECT_TRUE(cell->IsBoardCellLinkable && !cell->IsInComboFireAction && !cell->IsComboCbExplodingBoardCell &&
                  !cell->IsTargetedFromColorBlaster() && !cell->IsTargetedFromPropeller())
          << "cell " << cell->Location().x << ", " << cell->Location().y;
  }
  double SinceTap() const { return Time::Now() - _start; }

  // Sorted, column by column.
  template <class F>
  Cells HitsThat(F matches) const {
    // Sorted by x and then y, so expected lists must be written that way. A cell that was hit
    // twice appears twice. Use Hits itself where the order of events matters.
    Cells cells;
    for (const Hit& hit : Hits)
      if (matches(hit)) cells.push_back(hit.Location);
    std::sort(cells.begin(), cells.end(), [](Vec2Int a, Vec2Int b) { return std::tie(a.x, a.y) < std::tie(b.x, b.y); });
    return cells;
  }
  Cells HitsOf(DamageType type) const {
    return HitsThat([type](const Hit& hit) { return hit.Type == type; });
  }
  Cells HitsUnder(int id) const {
    return HitsThat([id](const Hit& hit) { return hit.Id == id; });
  }

  std::vector<Hit> Hits;

 private:
  double _start = 0;
  int _turn = 0;
};
