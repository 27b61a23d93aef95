#pragma once
#include "foundation/Names.h"

// Looks whenever the board has come to rest whether its books are in order: every item in its cells with one
// reservation each, no turn left open, nothing pooled on the board and no piece lost beside it.
class BoardAudit : public Tracked {
 public:
  BoardAudit();
  void Check();
  int Count() const { return _count; }

 private:
  int _count = 0;
};
