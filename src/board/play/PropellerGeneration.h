#pragma once
#include "board/grid/BoardCell.h"

class BoardManager;

// Puts the propellers on the board that the player has earned. None is earned yet.
class PropellerGeneration : public Tracked {
 public:
  explicit PropellerGeneration(BoardManager&) {}

  // False: none is due, and nothing is called.
  bool TryGenerate(const Action<>& /*onGenerated*/) { return false; }
  void TryGeneratingPropellerOnLevelEnd(const Action<>& onComplete) { onComplete(); }
  bool CheckGeneratePropellerInErrorReport() { return false; }
  void OnPropellerTutorialContinueClicked(Vec2Int /*requestedLocation*/) {}
  void OnPropellerGenerationAnimationFinished(const Ref<BoardCell>& /*boardCell*/, const Action<>& onComplete) {
    onComplete();
  }
};
