#pragma once
#include <functional>

#include "board/grid/BoardCell.h"
#include "board/specials/BoardCellExplosionMeta.h"

// The effect of one kind of special piece. One object serves all activations of its kind, which may overlap, so the
// state of an activation lives in its callbacks.
class SpecialPieceController {
 public:
  virtual ~SpecialPieceController() = default;

  // Reserves the cells that will be hit, lets the rest fall and starts the effect. A damage id of -1 takes a new one.
  virtual void Activate(Vec2Int location, int turnId, int damageId);
  // The cells that the effect hits when it is fired at this location.
  virtual BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) = 0;

  // Applies to the next activation only.
  void SetTriggeredFromPropellerProjectile(bool value) { IsTriggeredFromPropellerProjectile = value; }

  // How many special pieces have fired in the level-end sequence.
  static inline int ActivatedCellCount = 0;
  static void IncreaseActivatedCellCount() { ++ActivatedCellCount; }
  static void ResetActivatedCellCount() { ActivatedCellCount = 0; }
  static void ResetStaticVariables();

  static bool HasBoardCellExplosionMetaListContainsBoardCell(const BoardCellExplosionMetas& boardCellExplosionMetas,
                                                             const BoardCell& boardCellToCheck);
  // Reserves the cell and marks its item as exploding if it would take this damage. Special pieces of every kind
  // check with the default type.
  static void ControlPruneAndOccupyExplosionMeta(const BoardCellExplosionMeta& boardCellExplosionMeta, int turnId,
                                                 int damageId,
                                                 DamageType damageType = DamageType::SpecialPieceRocketVertical);

 protected:
  using StepDelay = std::function<float(int step)>;

  virtual void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                          int turnId, int damageId) = 0;

  static void ControlPruneAndOccupyExplosionMetas(const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                                                  int damageId);

  // Hits every cell after the delay of its step. When the last hit has completed, or at once without cells, the
  // callback gets the cells whose item was destroyed.
  static void ScheduleHits(const BoardCellExplosionMetas& boardCellExplosionMetas, DamageType damageType, int turnId,
                           int damageId, const StepDelay& delayOf, const Action<BoardCells>& onAllHit);
  // The same, and then releases the cells.
  static void HitStepByStep(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                            DamageType damageType, int turnId, int damageId, const StepDelay& delayOf,
                            const Action<BoardCells>& onAllHit = {});
  static float RocketStepDelay(int step);
  static StepDelay StepDelayFromTable(const std::vector<float>& delays);  // the last entry also serves later steps

  static void FinishAllExplosionTween(BoardCell& explodingBoardCell,
                                      const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                                      float delayToInvoke);
  static void FinishAllExplosionTweenForColorBlaster(BoardCell& explodingBoardCell, const BoardCells& boardCellsMerged,
                                                     const BoardCells& boardCellsToExplode, int turnId, int damageId,
                                                     bool fromRainbowBlasterWithBasicPiece);

  bool IsTriggeredFromPropellerProjectile = false;
};
