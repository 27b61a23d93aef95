#pragma once
#include <memory>
#include <string>
#include <vector>

#include "board/grid/BoardCell.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "support/GameTest.h"

class Level;

// A fixture with a board and no window. Boards are written as text, the top row first, one character per cell:
//   G Y B R P  the colours     c  a coin               #  a hole in the board
//   v h        rockets         p  a propeller          .  nothing
//   b          a bomb          *  a rainbow blaster    X  a box      W  a large bird (its lower left cell)
//   w          a small bird    V  a vase, which takes two hits
class BoardTest : public GameTest {
 protected:
  BoardTest();
  ~BoardTest() override;

  // New pieces spawn only when `falling` names their types.
  Level& Build(const std::vector<std::string>& rows, const std::vector<PieceType>& falling = {});
  Level& Build(std::shared_ptr<Level> level);
  static std::shared_ptr<Level> MakeLevel(const std::vector<std::string>& rows,
                                          const std::vector<PieceType>& falling = {});

  static BoardManager& Board() { return *BoardManager::Instance(); }
  static BoardCell& At(int x, int y);
  static Piece& PieceAt(int x, int y) { return *At(x, y).Piece(); }
  static void Remove(int x, int y);  // removes the item without effects
  std::vector<std::string> Rows() const;

  // Runs gravity until the board has settled. Returns false on a timeout.
  bool Settle(double atMost = 20);
};

// The locations of cells or pieces, for comparisons.
template <class List>
std::vector<Vec2Int> Places(const List& list) {
  std::vector<Vec2Int> places;
  for (const auto& each : list) {
    if constexpr (requires { each->Location(); })
      places.push_back(each->Location());
    else if constexpr (requires { each->Location; })
      places.push_back(each->Location);
    else
      places.push_back(each.Location);
  }
  return places;
}
