#pragma once
#include "board/specials/SpecialPieceController.h"
#include "foundation/enums/ItemTypes.h"

// A colour blaster takes every piece of a colour: beams mark them one after another, then all go at once.
class ColorBlasterController : public SpecialPieceController {
 public:
  // Of the rainbow blasters that are still at it, so that each takes another one.
  static inline std::vector<PieceType> CurrentlyUsedPieceTypes;
  static void ResetUsedPieceTypes() { CurrentlyUsedPieceTypes.clear(); }

  // Its targets are found on the way.
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int) override { return {}; }

  // Hits what lies around the blaster and frees the reservation that it holds for this, if it does so at all.
  static void DealSideDamage(BoardCell& explodingBoardCell, int damageId);

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                  int damageId) override;

 private:
  static void EndWithoutTargets(BoardCell& explodingBoardCell, PieceType color, int damageId);
  static void StartRun(BoardCell& explodingBoardCell, PieceType color, int turnId, int damageId);
  static void ReleaseColor(PieceType color);
};
