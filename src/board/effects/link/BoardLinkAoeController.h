#pragma once
#include <vector>

#include "board/grid/BoardCell.h"

class Piece;

// Makes the pieces around the end of the link lean away from it.
class BoardLinkAoeController : public Tracked {
 public:
  void Initialize();
  void FinishLink();  // also called when the link is cancelled

  static bool IsAnySpecialPieceExistsInGivenList(const std::vector<Ref<Piece>>& pieces);
  static BoardCells GetCandidateAoeNeighbours(const BoardCell& centerBoardCell);

 private:
  void OnLinkStackChanged(const std::vector<Ref<Piece>>& linkStack, bool isSuperPowerSelected);

  // Holds pieces instead of cells, because they may have fallen by the time they lean back.
  std::vector<Ref<Piece>> _leaningPieces;
};
