#pragma once
#include <string>

#include "foundation/Names.h"

// The level that is being played.
class Level : public Tracked {
 public:
  std::string id;

  int RemainingMoveCount() const { return _remainingMoveCount; }

 private:
  int _remainingMoveCount = 0;
};
