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
  void OnLevelCreated();
  // What may lean away from one of the pieces of the last link, counted from its end.
  BoardCells AroundCached(std::size_t fromEnd) const;

  std::vector<Ref<Piece>> _cachedLinkedStack;  // as it was last heard of
};
