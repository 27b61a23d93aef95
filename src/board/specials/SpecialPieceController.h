#pragma once
#include <functional>

#include "board/grid/BoardCell.h"
#include "board/specials/BoardCellExplosionMeta.h"

// What one kind of special piece does when it goes off. There is one object of each kind for all that go off at a time,
// so whatever belongs to one of them lives in its callbacks.
class SpecialPieceController {
 public:
  virtual ~SpecialPieceController() = default;

  // Reserves all that will be hit, lets the rest fall, and begins. A damage id of -1 takes a new one.
  virtual void Activate(Vec2Int location, int turnId, int damageId);
  // The cells that it would hit from there.
  virtual BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) = 0;

  // Holds for the next activation only.
  void SetTriggeredFromPropellerProjectile(bool value) { IsTriggeredFromPropellerProjectile = value; }

  // How many special pieces have gone off in a sequence that sets off many.
  static inline int ActivatedCellCount = 0;
  static void IncreaseActivatedCellCount() { ++ActivatedCellCount; }
  static void ResetActivatedCellCount() { ActivatedCellCount = 0; }
  static void ResetStaticVariables();

  static void Hit(const BoardCell& boardCell, DamageType damageType, int damageId, const Action<bool>& onHit);
  static bool HasBoardCellExplosionMetaListContainsBoardCell(const BoardCellExplosionMetas& boardCellExplosionMetas,
                                                             const BoardCell& boardCellToCheck);

 protected:
  virtual void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                          int damageId) = 0;

  static void ControlPruneAndOccupyExplosionMetas(const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                                                  int damageId);
  static void ControlPruneAndOccupyExplosionMeta(const BoardCellExplosionMeta& boardCellExplosionMeta, int turnId,
                                                 int damageId);
  // Hits every cell when its step comes. The last hit to be over tells what was destroyed and frees all cells.
  static void HitStepByStep(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                            DamageType damageType, int damageId, const std::function<float(int step)>& delayOf,
                            const Action<BoardCells>& onAllHit = {});

  static void FinishAllExplosionTween(BoardCell& explodingBoardCell,
                                      const BoardCellExplosionMetas& boardCellExplosionMetas, float delayToInvoke);
  static void FinishAllExplosionTweenForColorBlaster(BoardCell& explodingBoardCell, const BoardCells& boardCellsMerged,
                                                     const BoardCells& boardCellsToExplode, int damageId,
                                                     bool fromRainbowBlasterWithBasicPiece);

  static void ShakeBoard();

  bool IsTriggeredFromPropellerProjectile = false;
};
