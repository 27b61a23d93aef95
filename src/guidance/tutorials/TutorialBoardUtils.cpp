/*
 * Answers the tutorials' questions from the present state of the board and keeps nothing between
 * calls. The checks build on each other: PieceAt serves IsOnBoard, that serves CanBeFired, and the
 * combo search accepts only pieces that pass it. A pair that was found holds only until the board
 * changes, and IsCombo tests it again. The highlighter is reached through a signal alone.
 */
#include "guidance/tutorials/TutorialBoardUtils.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/ColumnManager.h"
#include "board/grid/LinkRules.h"
#include "board/pieces/Piece.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/HighlighterProps.h"
#include "guidance/tutorials/TutorialMetas.h"

namespace TutorialBoardUtils {

namespace {

// The remote config decides which cells count as touching. The search and IsCombo both ask here,
// so they follow the same rule. The piece must have a CurrentBoardCell.
BoardCells ComboNeighbours(const Piece& piece) {
  const BoardCell& cell = *piece.CurrentBoardCell;
  return RemoteConfigs::AreSpecialPiecesLinkable ? BoardUtils::GetNeighbours(cell) : BoardUtils::GetNeighbors4D(cell);
}

}  // namespace

// The last test asks the board in return: a piece may still name a cell that is inactive or by now
// holds another piece.
bool IsOnBoard(const Ref<Piece>& piece) {
  return piece && !piece->IsInPool && piece->CurrentBoardCell && PieceAt(piece->Location) == piece.Get();
}

bool CanBeFired(const Ref<Piece>& piece) {
  // IsOnBoard comes first because it ensures that CurrentBoardCell is not null.
  return IsOnBoard(piece) && piece->IsSpecial && !piece->CurrentBoardCell->HasAnyHidingShield();
}

// Gives null for a location without a cell, for an inactive cell and for an empty one.
Piece* PieceAt(Vec2Int location) {
  const BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(location);
  return cell && cell->IsActive() ? cell->Piece() : nullptr;
}

bool CanBeLinked(const std::vector<Vec2Int>& locations) {
  const BoardCell* previous = nullptr;
  for (const Vec2Int location : locations) {
    const BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(location);
    // PieceAt comes first, since a piece there proves that the cell exists. Only consecutive cells
    // are compared: for A, B, C these are A with B and B with C.
    if (!PieceAt(location) || !cell->CanBeAddedToLink() || (previous && !previous->IsLinkable(*cell))) return false;
    previous = cell;
  }
  // An empty list leaves this null and so cannot be linked.
  return previous != nullptr;
}

std::vector<Vec2Int> AllLocations() {
  std::vector<Vec2Int> locations;
  for (const auto& cell : BoardUtils::AllBoardCells) locations.push_back(cell->Location());
  return locations;
}

Ref<Piece> FindComboPartner(const Piece& piece) {
  for (const auto& cell : ComboNeighbours(piece))
    if (CanBeFired(cell->Piece())) return cell->Piece();
  return nullptr;
}

std::optional<SpecialPiecePair> FindCombo() {
  for (const auto& column : BoardUtils::GetColumns())
    for (int row = 0; row < column->BoardCellCount(); ++row) {
      const Ref<Piece> piece = column->GetBoardCell(row).Piece();
      if (!CanBeFired(piece)) continue;
      if (const Ref<Piece> partner = FindComboPartner(*piece)) return SpecialPiecePair{piece, partner};
    }
  return std::nullopt;
}

bool IsCombo(const SpecialPiecePair& pair) {
  // Both pieces must pass before their cells are used. Neighbours are taken from the first piece
  // only.
  return CanBeFired(pair[0]) && CanBeFired(pair[1]) &&
         Game::Common::Contains(ComboNeighbours(*pair[0]), pair[1]->CurrentBoardCell);
}

Game::SpecialPiece::SpecialComboPieceType ComboOf(const SpecialPiecePair& pair) {
  return BoardUtils::GetSpecialPieceTypeFromTwoPieceType(pair[0]->GetPieceType(), pair[1]->GetPieceType());
}

// Builds at run time the kind of meta that describes a forced combo link. The combo flag makes
// TutorialManager accept the two cells in either order, and TutorialAnalytics takes the name from
// specialPieceComboId. Both pieces must be non-null.
std::shared_ptr<ForcedMechanicTM> MakeComboMeta(const SpecialPiecePair& pair) {
  auto meta = std::make_shared<ForcedMechanicTM>();
  meta->tutorialCellLocations = {pair[0]->Location, pair[1]->Location};
  meta->isSpecialPieceComboLink = true;
  meta->specialPieceComboId = static_cast<int>(ComboOf(pair));
  return meta;
}

void ShowHighlighter(std::vector<Vec2Int> locations) {
  Signals::Get<ToggleHighlighterSignal>().Dispatch(true, std::make_shared<HighlighterProps>(std::move(locations)));
}

// The properties are null here, so a listener can read them only when the flag is true.
void HideHighlighter() { Signals::Get<ToggleHighlighterSignal>().Dispatch(false, nullptr); }

}  // namespace TutorialBoardUtils
