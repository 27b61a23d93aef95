#pragma once
#include <cstdint>
#include <memory>

#include "support/BoardTest.h"

// Boards of all shapes, made from a seed: holes, boxes, teleports, birds, large things and shields. Cells are emptied,
// held and blown up at random, also while pieces fall, at frame rates from smooth to stuttering.
class RandomBoardTest : public BoardTest {
 protected:
  // Reports the seed of a board that does not come to rest or whose books are not in order.
  void Play(std::uint64_t seed, int rounds);

 private:
  static std::shared_ptr<::Level> MakeRandomLevel();
  static void Disturb();
  static void RemoveSome();
  static void HitSome();
  static void Explode();

  void Step();
  bool ComeToRest();
  void CheckErrors();

  float _frame = 0;
};
