#pragma once
#include <vector>

#include "board/grid/BoardCell.h"

class Piece;

// The pieces around the end of the link lean away from it.
class BoardLinkAoeController : public Tracked {
 public:
  void Initialize();
  void FinishLink();  // also when it is given up

  static bool IsAnySpecialPieceExistsInGivenList(const std::vector<Ref<Piece>>& pieces);
  static BoardCells GetCandidateAoeNeighbours(const BoardCell& centerBoardCell);

 private:
  void OnLinkStackChanged(const std::vector<Ref<Piece>>& linkStack, bool isSuperPowerSelected);

  // The pieces themselves, since they may have fallen away from the link by the time they are to lean back.
  std::vector<Ref<Piece>> _leaningPieces;
};
