#pragma once
#include "foundation/Names.h"
#include "foundation/enums/BoardState.h"

class BoardManager;

// Detects when the board has settled and decides what follows: a win, a loss, a propeller, a shuffle or the player's
// turn.
class BoardSettling : public Tracked {
 public:
  explicit BoardSettling(BoardManager& board) : _board(board) {}

  int NumberOfWaitingMissionPieceAtBottom = 0;  // birds whose exit animation is still playing

  // For effects that the cells do not show, because they hold empty cells or none: the board does not settle between
  // the two calls. EndEffect also shifts the board.
  void BeginEffect();
  void EndEffect();
  void Reset() { NumberOfWaitingMissionPieceAtBottom = _runningEffectCount = 0; }

  void UpdateAllColumnsStabilizedState();
  void CheckForAllColumnsStabilization();

  // Generates the due propellers, shuffles if nothing can be linked, and then enters the given state.
  void TryGeneratingPropeller(BoardState finalStateAfterGeneration);
  bool AreThereAnyMergableBasicPieces() const;
  void ForceShuffleInUserControl();
  void RunPostponedWork();  // called when the player's turn begins

 private:
  void ChooseNextStep();
  void Shuffle(BoardState finalState);
  void GiveControl(BoardState finalState);

  BoardManager& _board;
  int _runningEffectCount = 0;
};
