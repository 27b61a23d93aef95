#pragma once
#include <memory>

#include "board/grid/BoardCell.h"
#include "board/pool/APoolable.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/GameTypes.h"

// The base of the row and the column breaker: a figure sweeps along a line whose cells are hit one after another. The
// cells stay reserved until both the sweep and the hits have ended.
class BaseSuperPowerAnimationController : public APoolable {
 public:
  static void OccupyCorrespondingBoardCells(const BoardCells& affectedBoardCells);
  static void FreeCorrespondingBoardCells(const BoardCells& affectedBoardCells);

  void OnSentBackToPool() override;

 protected:
  // Reserves the cells and takes the icon from the button.
  void BeginUse(SuperPowerType type, const BoardCells& affectedBoardCells);
  // Hits the n-th cell after (n + `leadCells`) times the delay per cell, all under one new damage id. A column that
  // does not reach the row leaves an empty entry.
  void HitLine(const BoardCells& line, DamageType damageType, float leadCells, float delayPerCell);
  // Moves to the local position, and then returns to the pool.
  void Sweep(Vec3 from, Vec3 to, float secondsPerUnit);
  bool IsInUse() const { return _use != nullptr; }
  virtual void OnDamageDone() {}

 private:
  struct Use;  // may outlive the controller's time out of the pool

  std::shared_ptr<Use> _use;
  Engine::Tween _sweepTween;

  BOOST_DESCRIBE_CLASS(BaseSuperPowerAnimationController, (APoolable), (), (), ())
};
