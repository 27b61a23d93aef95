#pragma once
#include <memory>
#include <vector>

#include "board/specials/SpecialPieceController.h"

// The base of all combos: the other pieces merge into the firing cell, then the effect of the kind starts.
//
// A combo reserves the firing cell and each other piece's cell once and frees them twice. The second release removes
// the merged piece, which is never hit.
class SpecialComboPieceController : public SpecialPieceController {
 public:
  using Pieces = std::vector<Ref<Piece>>;

  using SpecialPieceController::Activate;
  // Only two rockets may be fired without other pieces. A damage id of -1 takes a new one.
  void Activate(Vec2Int location, const Pieces& otherPieces, int turnId, int damageId);
  static BoardCells GetOtherPiecesBoardCells(const Pieces& otherPieces);

 protected:
  // The state of one activation. Its callbacks are owned by the firing cell, so they end with the board.
  struct Combo {
    Ref<BoardCell> ExplodingBoardCell;
    BoardCells OtherPiecesBoardCells;
    BoardCellExplosionMetas Metas;
    int TurnId = -1, DamageId = -1;

    BoardCell* Owner() const { return ExplodingBoardCell.Get(); }
    Vec3 Position() const;
  };
  using ComboPtr = std::shared_ptr<Combo>;

  struct MergeOptions {
    DamageType ShieldDamageType = {};
    int ShieldHitsOnOtherCells = 1;
    void (*OnPieceArrived)(BoardCell& fromBoardCell) = nullptr;
  };

  // Runs before any cell is reserved.
  virtual void OnPreActivate(const Combo& /*combo*/) {}
  virtual void OnActivate(const ComboPtr& combo) = 0;
  // Throws: a combo is never fired as a single piece.
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                  int damageId) override;

  // Reserves the cells of the merging pieces and finds the cells to hit.
  ComboPtr Prepare(Vec2Int location, const Pieces& otherPieces, int turnId, int damageId);
  // Moves the other pieces into the firing cell and calls back when the last one has arrived.
  static void Merge(Combo& combo, const MergeOptions& options, const Action<>& onMerged);

  static void HideItem(BoardCell& boardCell);
  static void HideMergedFiringPiece(const Combo& combo);
  static void PreExplosionTween(const Combo& combo, bool hideExplodingBoardCell);
  static void FinishAllExplosionTween(const Combo& combo);
  // Hits the combo's cells step by step and finishes it. With a piece type, the destroyed cells are reported under it.
  static void HitAndFinish(const ComboPtr& combo, DamageType damageType, const StepDelay& delayOf,
                           PieceType reportedType = PieceType::None);
};
