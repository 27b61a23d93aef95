#pragma once
#include "board/grid/BoardCell.h"

class BoardManager;

// Turns a basic piece into a propeller when the meter is full, after the meter's display has flown it to the cell.
class PropellerGeneration : public Tracked {
 public:
  explicit PropellerGeneration(BoardManager& board) : _board(board) {}

  void Reset() { _pendingBoardCell = nullptr; }

  // Returns false, and does not call back, when no propeller is due. While one is on its way nothing more is started:
  // its own callback continues.
  bool TryGenerate(const Action<>& onGenerated);
  void TryGeneratingPropellerOnLevelEnd(const Action<>& onComplete);
  // Generates the propellers that a replayed report recorded for this moment; false when there is none.
  bool CheckGeneratePropellerInErrorReport();

  BoardCell* CanGeneratePropeller() const;  // the cell for a due propeller, or null
  void GeneratePropellerWithCallback(BoardCell& boardCell, const Action<>& onComplete);
  // The meter calls this when it takes up PlayPropellerGenerationAnimation. Otherwise the piece converts at once.
  void AcceptAnimationRequest() { _isAnimationRequestAccepted = true; }

  void OnPropellerTutorialContinueClicked(Vec2Int requestedLocation);
  void OnPropellerGenerationAnimationFinished(const Ref<BoardCell>& boardCell, const Action<>& onComplete);

 private:
  void ConvertToPropeller(BoardCell& boardCell, const Action<>& onComplete);

  BoardManager& _board;
  Ref<BoardCell> _pendingBoardCell;  // from the request until the conversion is complete
  bool _isAnimationRequestAccepted = false;
};
