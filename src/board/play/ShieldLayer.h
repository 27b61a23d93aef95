/*
 * Offers one handler for each of the two shield kinds; both are given the cells and damage ids by
 * the caller.
 */
#pragma once
#include "board/grid/BoardCell.h"

class BoardManager;

// Places the shields that board items spawn: bubbles and clouds.
class ShieldLayer : public Tracked {
 public:
  explicit ShieldLayer(BoardManager& board) : _board(board) {}

  void OnBubbleSpawnerExplodeFinished(Vec2Int location, const std::vector<int>& damageIds,
                                      const BoardCells& boardCells);
  void OnCloudMakerActionRequested(const std::vector<int>& damageIds, const BoardCells& neighborBoardCells,
                                   const BoardCells& cloudMakersBoardCells);

 private:
  // Not a pure query: it may cancel the player's link before it answers.
  bool CanTakeCloud(BoardCell& boardCell, const BoardCells& cloudMakersBoardCells);

  BoardManager& _board;
};
