#pragma once
#include "board/grid/BoardCell.h"

class BoardManager;

// While a link is drawn, dims the pieces that it cannot reach and intensifies the effects of a long link.
class LinkHighlight : public Tracked {
 public:
  explicit LinkHighlight(BoardManager& board) : _board(board) {}

  void OnLinkStackChanged(const std::vector<Ref<Piece>>& piecesOnStack, bool isSuperpowerSelection);
  void OnLinkFinished();

  // Recomputes the reachable cells: when the link begins, and when pieces of its type have landed since.
  void CalculateLinkableBoardCells(bool isFromLinking);
  // Adds every cell that a basic link from this one could reach.
  static void FindBasicLinkableBoardCells(const BoardCell& controlBoardCell, BoardCells& otherBoardCells);
  // Whether a link of this length makes a special piece. Always false when special pieces are switched off.
  static bool CanMakeSpecial(std::size_t count);

 private:
  void HintTutorialCells() const;
  void FadeOutUnreachable() const;
  void ApplyLongLinkVFX(const std::vector<Ref<Piece>>& piecesOnStack);

  BoardManager& _board;
  BoardCells _linkableBoardCells;
};
