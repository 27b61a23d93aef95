/*
 * Runs the part that the row and column breakers share: it reserves cells, moves a figure along
 * the line and hits the cells one by one. BeginUse must come first, as it creates the shared
 * record of the use. Sweep and the damage of HitLine then each end one of its two steps, in either
 * order, and the later one frees the cells and ends the board's effect.
 */
#include "board/specials/super_powers/BaseSuperPowerAnimationController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/items/DamageType.h"
#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/SpecialPieceSignals.h"

using namespace SpecialsUtils;

struct BaseSuperPowerAnimationController::Use {
  SuperPowerType Type;
  BoardCells Cells;
  int OpenSteps = 2;  // the sweep and the damage

  void EndStep() {
    if (--OpenSteps > 0) return;
    FreeCorrespondingBoardCells(Cells);
    Board().Settling.EndEffect();
  }
};

void BaseSuperPowerAnimationController::OccupyCorrespondingBoardCells(const BoardCells& affectedBoardCells) {
  for (const auto& cell : affectedBoardCells) cell->OccupyBoardCell(-1);
}

void BaseSuperPowerAnimationController::FreeCorrespondingBoardCells(const BoardCells& affectedBoardCells) {
  for (const auto& cell : affectedBoardCells) cell->FreeBoardCell();
}

void BaseSuperPowerAnimationController::BeginUse(SuperPowerType type, const BoardCells& affectedBoardCells) {
  _use = std::make_shared<Use>(Use{type, affectedBoardCells});
  OccupyCorrespondingBoardCells(affectedBoardCells);
  Board().Settling.BeginEffect();
  Signals::Get<RequestChangeSuperPowerButtonImageVisibility>().Dispatch(type, false);
  Signals::Get<RequestSuperpowerButtonAnimation>().Dispatch(type);
}

void BaseSuperPowerAnimationController::HitLine(const BoardCells& line, DamageType damageType, float leadCells,
                                                float delayPerCell) {
  // Holds its own reference to the use, because the sweep may end first and the return to the pool
  // clears _use.
  const auto endDamage = [use = _use, onDamageDone = Action<>(this, &BaseSuperPowerAnimationController::OnDamageDone)] {
    onDamageDone();
    Signals::Get<RequestChangeSuperPowerButtonImageVisibility>().Dispatch(use->Type, true);
    use->EndStep();
  };
  const int damageId = ++Level::DamageID;
  const auto pending = std::make_shared<int>(0);
  for (std::size_t i = 0; i < line.size(); ++i) {
    BoardCell* cell = line[i].Get();
    if (!cell) continue;
    // Hits are only scheduled here, so the count is complete before the first one can lower it.
    ++*pending;
    const Action<bool> onHit(cell, [=] {
      if (--*pending == 0) CallLater(delayPerCell, cell, endDamage);
    });
    CallLater((static_cast<float>(i) + leadCells) * delayPerCell, cell,
              [=] { cell->Hit(damageType, -1, damageId, onHit); });
  }
}

void BaseSuperPowerAnimationController::Sweep(Vec3 from, Vec3 to, float secondsPerUnit) {
  GetTransform().SetLocalPosition(from);
  const auto onSwept = [this] {
    // Copied before the return to the pool, which clears the member.
    const std::shared_ptr<Use> use = _use;
    PoolManager::ReturnToPool(*this);
    use->EndStep();
  };
  // The duration grows with the distance: 12 units at 0.05 seconds each take 0.6 seconds.
  _sweepTween = Engine::Tweens::MoveLocal(GetObject(), to, Engine::Distance(from, to) * secondsPerUnit)
                    .SetEase(Engine::Ease::Linear)
                    .OnComplete(this, onSwept);
}

// The end of a level returns it too, in mid-sweep.
void BaseSuperPowerAnimationController::OnSentBackToPool() {
  // Does nothing if no use is running. Clearing _use also makes IsInUse false for delayed calls
  // that are still waiting.
  if (!std::exchange(_use, nullptr)) return;
  _sweepTween.Kill();
  ScreenShaker::StopSuperPowerScreenShake();
}
