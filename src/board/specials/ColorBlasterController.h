#pragma once
#include "board/specials/SpecialPieceController.h"
#include "foundation/enums/ItemTypes.h"

// A colour blaster destroys every piece of one colour: beams mark them one after another, then all are hit together.
class ColorBlasterController : public SpecialPieceController {
 public:
  // The colours of the rainbow blasters that are still firing, so that each one chooses a different colour.
  static inline std::vector<PieceType> CurrentlyUsedPieceTypes;
  static void ResetUsedPieceTypes() { CurrentlyUsedPieceTypes.clear(); }

  // The targets are found while it fires.
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int) override { return {}; }

  // If side damage is on, hits the neighbours of the blaster and frees the reservation that was made for that.
  static void DealSideDamage(BoardCell& explodingBoardCell, int turnId, int damageId);

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                  int damageId) override;

 private:
  static void EndWithoutTargets(BoardCell& explodingBoardCell, PieceType color, int turnId, int damageId);
  static void StartRun(BoardCell& explodingBoardCell, PieceType color, int turnId, int damageId);
  static void ReleaseColor(PieceType color);
};
