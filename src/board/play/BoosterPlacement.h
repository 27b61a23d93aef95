#pragma once
#include <array>
#include <vector>

#include "board/grid/BoardCell.h"

class BoardManager;

// Places the player's boosters and the win-streak gifts at the start of a level. If the board has no room, they are
// placed after the first move.
class BoosterPlacement : public Tracked {
 public:
  explicit BoosterPlacement(BoardManager& board) : _board(board) {}

  void Reset();
  bool AreAnyDelayed() const;
  void PlaceBoosters(const Action<>& onComplete);
  void PlaceWinStreakBoosters(const Action<>& onComplete);
  void OnColumnsStabilizedAfterFirstMove();
  BoardCells GetShuffledFreeCells() const;  // the cells that can take a booster

 private:
  std::vector<PieceType> ChooseBoosters();
  void Place(const BoardCells& boardCells, const std::vector<PieceType>& types, const Action<>& onComplete);
  void PlaceOne(const BoardCell& boardCell, PieceType type);
  void Pay(PieceType type) const;

  BoardManager& _board;
  bool _shouldDelayBoosters = false;
  std::array<bool, 3> _isFree{};  // by booster type: this use costs nothing
};
