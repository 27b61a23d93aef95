#pragma once
#include <cstdint>
#include <memory>

#include "support/BoardTest.h"

// A fixture that generates boards from a seed, with holes, boxes, teleports, birds, big items and shields. It empties,
// reserves and hits random cells, also while pieces fall, at varying frame rates.
class RandomBoardTest : public BoardTest {
 protected:
  // Fails with the seed of any board that does not settle or whose state is inconsistent.
  void Play(std::uint64_t seed, int rounds);

 private:
  static std::shared_ptr<Level> MakeRandomLevel();
  static void Disturb();
  static void RemoveSome();
  static void HitSome();
  static void Explode();

  void Step();
  bool ComeToRest();
  void CheckErrors();

  float _frame = 0;
};
