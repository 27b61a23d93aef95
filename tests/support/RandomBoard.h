#pragma once
#include <cstdint>
#include <memory>

#include "support/BoardAudit.h"
#include "support/BoardTest.h"

// Boards of all shapes, made from a seed: holes, boxes, teleports, large pieces and shields. Cells are emptied and hit
// at random until nobody can have missed a case.
class RandomBoardTest : public BoardTest {
 protected:
  // Reports the seed of a board that does not come to rest or whose books are not in order.
  void Play(std::uint64_t seed, int rounds);

 private:
  static std::shared_ptr<::Level> MakeRandomLevel();
  static void Hit(BoardCell& cell);
  static void Disturb();
  static void CheckThatNothingHangs();
};
