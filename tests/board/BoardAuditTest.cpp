/*
 * Spoils one piece of a settled board's bookkeeping at a time and expects the next stability check
 * to log that very fault. The same check runs before the damage and must stay silent, so the error
 * cannot come from the board as built.
 */
#include "board/items/Shield.h"
#include "board/pool/PoolManager.h"
#include "support/BoardTest.h"

namespace {

class BoardAuditTest : public BoardTest {};

TEST_F(BoardAuditTest, SettlingLogsEachBookkeepingFault) {
  const struct {
    std::function<void()> Spoil;
    const char* Fault;
  } cases[] = {
      {[] { At(3, 0).OccupyBoardCell(-1); }, "(3, 0) has the wrong number of reservations"},
      {[] { Board().AddTurnId(7); }, "turn 7 waits for 1 more"},
      {[] { At(2, 0).FreeCellForShifting(); }, "(2, 0) does not know the piece that lies in it"},
      {[] { PieceAt(2, 0).ResetCurrentBoardCellForShifting(); }, "(2, 0) has lost a piece that now lies in no cell"},
      {[] {
         PieceAt(2, 0).Location = {3, 0};
       },
       "(2, 0) holds an item that lies elsewhere"},
      {[] { PieceAt(2, 0).IsInPool = true; }, "(2, 0) holds a pooled item"},
      {[] {
         PoolManager::ReturnToPool(*At(2, 0).PlaceShield({ShieldType::Grass, 1, nullptr}, {}));
       },
       "(2, 0) holds a pooled shield"},
  };
  for (const auto& c : cases) {
    Build({"GGG."});
    // Held by reference, because some faults make the cell forget its piece, which is still needed
    // for the clean-up.
    Piece& piece = PieceAt(2, 0);
    Board().CheckForAllColumnsStabilization();
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    c.Spoil();
    Board().CheckForAllColumnsStabilization();
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::EndsWith(c.Fault)));
    // The cell is emptied before its piece goes back to the pool, so it does not keep a pooled
    // item.
    At(2, 0).FreeCellForShifting();
    PoolManager::ReturnToPool(piece);
  }
}

}  // namespace
