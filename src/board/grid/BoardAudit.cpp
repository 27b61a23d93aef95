/*
 * Compares the cells of the board with the items lying on them and logs each mismatch, changing
 * nothing on the board. Run reports the open turns first, then looks from each cell to its item,
 * then from each piece under the element container back to its cells, so a link broken on one side
 * comes to light. The board must have settled, since a running action holds extra reservations.
 */
#include "board/grid/BoardAudit.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/Shield.h"
#include "board/level/LevelErrorPrefix.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"

#ifdef NDEBUG
bool BoardAudit::IsOn = false;
#else
bool BoardAudit::IsOn = true;
#endif

namespace {

void Report(const std::string& fault) {
  Log::Error("{} Board audit: {}", Game::Common::Utils::GetLevelInfoForErrorLogging(), fault);
}

void Expect(bool isInOrder, Vec2Int location, std::string_view fault) {
  if (!isInOrder) Report(Format("({}, {}) {}", location.x, location.y, fault));
}

void CheckCell(const BoardCell& cell) {
  const Vec2Int at = cell.Location();
  // A large item counts once in each cell that it covers, so 1 is right for all of them; a 2 means
  // that an action has not given its reservation back.
  Expect(cell.OccupiedCount == (cell.Cell ? 1 : 0), at, "has the wrong number of reservations");
  // Pieces above the board may still be falling.
  Expect(!cell.IsTargetedFromCell || BoardUtils::IsBoardCellExtra(cell), at, "waits for a piece that does not come");
  for (const auto& shield : cell.Shields) Expect(shield && !shield->IsInPool, at, "holds a pooled shield");
  if (!cell.Cell) return;
  if (cell.Cell->IsInPool) return Expect(false, at, "holds a pooled item");
  Expect(cell.Cell->CurrentBoardCell && cell.Cell->Covers(at), at, "holds an item that lies elsewhere");
}

void CheckPiece(const Piece& piece) {
  if (!piece.CurrentBoardCell) return Expect(false, piece.Location, "has lost a piece that now lies in no cell");
  BoardCells cells = BoardUtils::GetBigCellOtherBoardCells(*piece.CurrentBoardCell, &piece);
  // The helper returns the other cells, so the piece's own cell is added.
  cells.push_back(piece.CurrentBoardCell);
  for (const auto& cell : cells)
    Expect(cell->Cell == &piece, cell->Location(), "does not know the piece that lies in it");
}

}  // namespace

void BoardAudit::Run() {
  const BoardManager& board = *BoardManager::Instance();
  // The audit can also be triggered by a late effect, while shuffled pieces are between two cells.
  if (!IsOn || board.BoardState == BoardState::Shuffle) return;
  ++_count;
  for (const auto& [turnId, actions] : board.TurnIdDict) Report(Format("turn {} waits for {} more", turnId, actions));
  for (const auto& column : board.columnManagers)
    for (const auto& cell : column->BoardCells()) CheckCell(*cell);
  if (board.boardElementContainer)
    for (const Piece* piece : board.boardElementContainer->GetAllInChildren<Piece>()) CheckPiece(*piece);
}
