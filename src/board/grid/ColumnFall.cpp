// Makes the pieces of a column fall.
#include "board/grid/BoardGeometry.h"
#include "board/grid/ColumnManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/utils/Lists.h"

namespace {

constexpr float DelayPerPiece = 0.02f;

BoardCell* CellUnder(const Piece& piece) {
  return BoardUtils::TryGetBoardCellFromWorldPosition(piece.GetTransform().LocalPosition(), true);
}

// Pieces fall through holes, unless the hole holds an item or is reserved.
bool EndsFall(const BoardCell& cell) {
  if (cell.IsActive()) return true;
  if (const Piece* piece = cell.Piece()) return piece->PieceState != PieceState::Moving;
  return !cell.Cell && cell.OccupiedCount > 0;
}

// A wide item passes a hole only if the way beside it is free as well.
bool EndsFallBeside(Vec2Int anchor, int width) {
  for (int x = anchor.x + 1; x < anchor.x + width; ++x) {
    const BoardCell* beside = BoardUtils::TryGetBoardCellFromLocation({x, anchor.y}, true);
    if (!beside || (!beside->IsEmpty() && EndsFall(*beside))) return true;
  }
  return false;
}

void GiveUpLanding(const Piece& piece) {
  if (piece.TargetBoardCell) piece.TargetBoardCell->SetTargetedCell(false, piece);
}

enum class Fit { Yes, NotHere, NoFurther };

// Whether the item also fits in the columns to the right and does not end in a hole.
Fit FitsAt(Vec2Int anchor, Vec2Int size) {
  Fit fit = Fit::Yes;
  for (int x = anchor.x; x < anchor.x + size.x; ++x) {
    const BoardCell* lowest = BoardUtils::TryGetBoardCellFromLocation({x, anchor.y}, true);
    if (!lowest || !lowest->IsEmpty()) return Fit::NoFurther;
    for (int y = anchor.y + 1; y < anchor.y + size.y; ++y) {
      const BoardCell* above = BoardUtils::TryGetBoardCellFromLocation({x, y}, true);
      if (above && !above->IsActive()) fit = Fit::NotHere;
    }
  }
  return fit;
}

}  // namespace

BoardCell* ColumnManager::FindLandingCell(const BoardCell& source, Vec2Int size) const {
  BoardCell* landing = nullptr;
  for (int row = source.Location().y - 1; row >= 0; --row) {
    BoardCell& cell = GetBoardCell(row);
    if (!cell.IsEmpty()) {
      if (EndsFall(cell) || EndsFallBeside(cell.Location(), size.x)) break;
      continue;
    }
    const Fit fit = size == Vec2Int(1, 1) ? Fit::Yes : FitsAt(cell.Location(), size);
    if (fit == Fit::NoFurther) break;
    if (fit == Fit::Yes) landing = &cell;
  }
  return landing;
}

bool ColumnManager::Shift(BoardCell& boardCell, int shiftCellCount) {
  Piece& piece = *boardCell.Piece();
  BoardCell* landing = FindLandingCell(boardCell, piece.ItemSize());
  if (!landing) return false;
  BoardManager& board = *BoardManager::Instance();
  if (board.IsInBoardLinkControllerLinkStack(piece)) board.CancelLink(false);
  StartFalling(piece, *landing, static_cast<float>(shiftCellCount) * DelayPerPiece);
  return true;
}

void ColumnManager::StartFalling(Piece& piece, BoardCell& landing, float delay) {
  Game::Common::AddIfNotExists(_movingPieces, piece);
  landing.SetTargetedCell(true, piece);
  piece.MoveToLocation(landing, delay);
}

void ColumnManager::PrepareUpdate() { _duePieces = _movingPieces; }

void ColumnManager::Update() {
  SpawnWhatIsOwed();
  // A landing may start further falls, which change the list of moving pieces.
  for (std::size_t i = 0; i < _duePieces.size(); ++i) {
    const Ref<Piece> due = _duePieces[i];
    if (!due || !Game::Common::Contains(_movingPieces, due)) continue;
    Piece& piece = *due;
    if (piece.IsInPool) {
      std::erase(_movingPieces, due);
    } else if (!piece.CanMove()) {
      continue;
    } else if (piece.MoveUpdate(Time::Delta())) {
      std::erase(_movingPieces, due);
      Land(piece);
    } else if (BoardCell* cell = CellUnder(piece)) {
      PlaceAndCheckAddNewPieceToTop(piece, *cell, true);
    }
  }
}

void ColumnManager::Land(Piece& piece) {
  const Ref<BoardCell> landing = piece.TargetBoardCell;
  landing->SetTargetedCell(false, piece);
  PlaceAndCheckAddNewPieceToTop(piece, *landing, true);
  landing->CheckForMissionObjectBottomPlacement();
  const int width = piece.ItemSize().x;
  landing->CheckForTeleportingOutPoint();
  // The piece may have passed a teleport exit within one frame, or uncovered one in a neighbouring column.
  for (int x = _columnIndex; x < _columnIndex + width; ++x)
    BoardUtils::GetColumns()[static_cast<std::size_t>(x)]->CallPiecesToFreeExits();
  SpawnWhatIsOwed();  // before the column can be mistaken for full
  if (landing->Location().y < _boardCellCount && AreBoardCellsStabilized()) Signals::Get<ColumnStabilized>().Dispatch();
}

void ColumnManager::PlaceAndCheckAddNewPieceToTop(Piece& piece, BoardCell& boardCell, bool makeLastPieceControl) {
  // The top cell stays reserved until the piece has left it entirely.
  const bool isInTopCell = piece.Location == Vec2Int(_columnIndex, TopRow());
  if (makeLastPieceControl && isInTopCell &&
      !BoardUtils::IsBelowLocation(piece.GetTransform().LocalPosition(), {_columnIndex, TopRow() - 1}))
    return;
  piece.PlaceToBoardCell(boardCell);
}

void ColumnManager::CancelShift() {
  const std::vector<Ref<Piece>> moving = _movingPieces;
  for (std::size_t i = moving.size(); i-- > 0;) {
    // A piece that lands on a teleport starts a new shift in the middle of this one.
    if (!Game::Common::Contains(_movingPieces, moving[i])) continue;
    if (moving[i] && moving[i]->PieceState == PieceState::Teleporting) {
      moving[i]->KillMovingTweens();
      continue;
    }
    std::erase(_movingPieces, moving[i]);
    if (moving[i] && !moving[i]->IsInPool) Settle(*moving[i]);
  }
}

void ColumnManager::StraightenPieces() {
  for (int row = 0; row < _boardCellCount; ++row) {
    BoardCell& cell = GetBoardCell(row);
    Piece* piece = cell.Piece();
    if (!piece) continue;
    if (cell.IsActive() || !piece->IsBasic) {
      piece->RiseIntoBoardCell();
    } else {
      // An obstacle has appeared under a piece that was falling through a hole, where nobody sees it.
      piece->CurrentHealth = 0;
      cell.FreeBoardCell();
    }
  }
}

void ColumnManager::Settle(Piece& piece) {
  GiveUpLanding(piece);
  if (!piece.CanMove()) {
    piece.KillMovingTweens();
    piece.SetTargetBoardCellCurrentBoardCell();
  } else {
    if (BoardCell* cell = CellUnder(piece)) PlaceAndCheckAddNewPieceToTop(piece, *cell, false);
    piece.UpdatePieceState(PieceState::Stationary);
    piece.RefreshLocationFromCurrentBoardCell(true);  // last, because the piece may enter a teleport
  }
  if (piece.CurrentBoardCell) piece.CurrentBoardCell->CheckForMissionObjectBottomPlacement();
}
