#pragma once
#include "foundation/Names.h"
#include "foundation/enums/BoardState.h"

class BoardManager;

// Finds out when the board has come to rest, and decides what comes then: victory, defeat, a propeller, a shuffle or
// the player's turn.
class BoardSettling : public Tracked {
 public:
  explicit BoardSettling(BoardManager& board) : _board(board) {}

  int NumberOfWaitingMissionPieceAtBottom = 0;  // birds that are still on their way out

  void UpdateAllColumnsStabilizedState();
  void CheckForAllColumnsStabilization();

  // The due propellers, then a shuffle when nothing can be linked, then the given state.
  void TryGeneratingPropeller(BoardState finalStateAfterGeneration);
  bool AreThereAnyMergableBasicPieces() const;
  void ForceShuffleInUserControl();
  void DoWhatIsOwed();  // when the player's turn begins

 private:
  void ChooseNextStep();
  void Shuffle(BoardState finalState);
  void GiveControl(BoardState finalState);

  BoardManager& _board;
};
