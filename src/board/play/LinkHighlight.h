#pragma once
#include "board/grid/BoardCell.h"

class BoardManager;

// While a link is drawn: what it cannot reach steps back, and long links look grander.
class LinkHighlight : public Tracked {
 public:
  explicit LinkHighlight(BoardManager& board) : _board(board) {}

  void OnLinkStackChanged(const std::vector<Ref<Piece>>& piecesOnStack, bool isSuperpowerSelection);
  void OnLinkFinished();

  // Finds anew what the link can reach: when it begins, or when pieces of its kind have come to rest meanwhile.
  void CalculateLinkableBoardCells(bool isFromLinking);
  // Adds every cell that a basic link from this one could reach.
  static void FindBasicLinkableBoardCells(const BoardCell& controlBoardCell, BoardCells& otherBoardCells);
  // Whether so many cells are enough for a special piece. Without special pieces none are.
  static bool CanMakeSpecial(std::size_t count);

 private:
  void HintTutorialCells() const;
  void FadeOutUnreachable() const;
  void ApplyLongLinkVFX(const std::vector<Ref<Piece>>& piecesOnStack);

  BoardManager& _board;
  BoardCells _linkableBoardCells;
};
