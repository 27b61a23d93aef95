#pragma once
#include "board/level/Level.h"

// A level in which the player collects coins until the moves run out or the player stops.
class BonusLevel : public Level {
 public:
  bool IsPrematureQuitting() const { return _isPrematureQuitting; }

  bool IsAllMissionsCompleted() const override { return RemainingMoveCount() == 0 || _isPrematureQuitting; }
  void AddListeners() override;
  bool IsPieceInNotCompletedMission(PieceType) const override { return false; }
  void OnQuitConfirmed();

 private:
  bool _isPrematureQuitting = false;
};
