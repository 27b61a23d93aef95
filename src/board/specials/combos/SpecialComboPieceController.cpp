/*
 * Carries a combo from its merge to its last hit. Activate has Prepare reserve the cells and
 * collect the hit cells in one shared Combo record, which it hands to the OnActivate of the kind.
 * That kind then calls the static steps: Merge for the flight into the firing cell,
 * PreExplosionTween for the first release, and HitAndFinish for the damage and the second release.
 * Callbacks capture the shared pointer, so the record lasts until the final one has run.
 */
#include "board/specials/combos/SpecialComboPieceController.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/DamageType.h"
#include "board/pieces/Piece.h"
#include "board/specials/BoardCellExplosionMeta.h"
#include "board/specials/SpecialsUtils.h"
#include "foundation/signals/SpecialPieceSignals.h"

using namespace SpecialsUtils;

Vec3 SpecialComboPieceController::Combo::Position() const { return PositionOf(*ExplodingBoardCell); }

void SpecialComboPieceController::Activate(Vec2Int location, const Pieces& otherPieces, int turnId, int damageId) {
  OnActivate(Prepare(location, otherPieces, turnId, damageId));
}

void SpecialComboPieceController::OnActivate(BoardCell&, const BoardCellExplosionMetas&, int, int) {
  throw std::logic_error("Firing a combo as a single piece is not implemented");
}

BoardCells SpecialComboPieceController::GetOtherPiecesBoardCells(const Pieces& otherPieces) {
  BoardCells cells;
  for (const auto& piece : otherPieces)
    cells.emplace_back(BoardUtils::TryGetBoardCellFromLocation(piece->Location, true));
  return cells;
}

SpecialComboPieceController::ComboPtr SpecialComboPieceController::Prepare(Vec2Int location, const Pieces& otherPieces,
                                                                           int turnId, int damageId) {
  // The hook runs while the cells are still unreserved, and the reservations come before Shift, so
  // the board already sees them as taken when it moves. The metas are looked up after the
  // reservations and then closed for linking.
  const auto combo = std::make_shared<Combo>();
  combo->ExplodingBoardCell = BoardUtils::TryGetBoardCellFromLocation(location, true);
  combo->OtherPiecesBoardCells = GetOtherPiecesBoardCells(otherPieces);
  combo->TurnId = turnId;
  combo->DamageId = damageId;
  OnPreActivate(*combo);

  combo->ExplodingBoardCell->OccupyBoardCell(turnId);
  for (const auto& cell : combo->OtherPiecesBoardCells) {
    cell->Piece()->UpdatePieceState(PieceState::Merging);
    cell->OccupyBoardCell(turnId);
  }
  combo->Metas = GetBoardCellExplosionMetas(location);
  for (const BoardCellExplosionMeta& meta : combo->Metas) meta.BoardCell->SetBoardCellLinkable(false);
  Board().Shift();
  return combo;
}

// Fixes the damage id first, so a combo fired without other pieces has one too. In that case
// onMerged is not called, and the caller has to start its effect itself.
void SpecialComboPieceController::Merge(Combo& combo, const MergeOptions& options, const Action<>& onMerged) {
  BoardCell& center = *combo.ExplodingBoardCell;
  combo.DamageId = EnsureDamageId(combo.DamageId);
  if (combo.OtherPiecesBoardCells.empty()) return;
  center.TakeDamageToShield(options.ShieldDamageType, -1);

  // All arrival callbacks share this count. With three other pieces it goes 3, 2, 1, 0, and the
  // arrival that reaches 0 calls onMerged, whichever piece that is.
  const auto pending = std::make_shared<std::size_t>(combo.OtherPiecesBoardCells.size());
  for (const auto& cell : combo.OtherPiecesBoardCells) {
    for (int hit = 0; hit < options.ShieldHitsOnOtherCells; ++hit)
      cell->TakeDamageToShield(options.ShieldDamageType, -1);
    center.Piece()->PrepareForMerge();
    const auto arrive = [cell, pending, onMerged, onPieceArrived = options.OnPieceArrived] {
      if (onPieceArrived) onPieceArrived(*cell);
      if (--*pending == 0) onMerged();
    };
    cell->Piece()->MoveToMerge(center.Location(), {&center, arrive});
  }
}

void SpecialComboPieceController::HideItem(BoardCell& boardCell) {
  if (boardCell.Cell) boardCell.Cell->HideVisual();
}

void SpecialComboPieceController::HideMergedFiringPiece(const Combo& combo) {
  // Without a merge the piece in the cell is not part of the combo: it may belong to a link that is being drawn.
  if (combo.OtherPiecesBoardCells.empty()) return;
  Piece* piece = combo.ExplodingBoardCell->Piece();
  if (piece && (piece->PieceState == PieceState::Merging || piece->PieceState == PieceState::Linking))
    piece->HideVisual();
}

// This is the first of the two releases. Shift comes after all cells are freed, so the board moves
// once for the whole group.
void SpecialComboPieceController::PreExplosionTween(const Combo& combo, bool hideExplodingBoardCell) {
  for (const auto& cell : combo.OtherPiecesBoardCells) {
    cell->FreeBoardCellForTurn(combo.TurnId);
    HideItem(*cell);
  }
  combo.ExplodingBoardCell->FreeBoardCellForTurn(combo.TurnId);
  if (hideExplodingBoardCell) HideMergedFiringPiece(combo);
  Board().Shift();
}

void SpecialComboPieceController::FinishAllExplosionTween(const Combo& combo) {
  for (const auto& cell : combo.OtherPiecesBoardCells) {
    cell->SetBoardCellLinkable(true);
    cell->FreeBoardCellForTurn(combo.TurnId);
  }
  SpecialPieceController::FinishAllExplosionTween(*combo.ExplodingBoardCell, combo.Metas, combo.TurnId, 0);
}

// Finishing does not depend on reporting: with no cells to hit or no piece type the signal is left
// out, but the cells are still released for the turn.
void SpecialComboPieceController::HitAndFinish(const ComboPtr& combo, DamageType damageType, const StepDelay& delayOf,
                                               PieceType reportedType) {
  const auto finish = [combo, reportedType](const BoardCells& destroyed) {
    if (reportedType != PieceType::None && !combo->Metas.empty())
      Signals::Get<SpecialPieceDestroyedCell>().Dispatch(static_cast<int>(reportedType), combo->Position(), destroyed);
    FinishAllExplosionTween(*combo);
  };
  ScheduleHits(combo->Metas, damageType, combo->TurnId, combo->DamageId, delayOf, {combo->Owner(), finish});
}
