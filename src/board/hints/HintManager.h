#pragma once
#include "board/grid/BoardCell.h"
#include "foundation/managers/Singleton.h"

// Shows what could be linked when the player waits. It finds nothing yet.
class HintManager : public Singleton<HintManager> {
 public:
  // How many pieces the longest link has; with the flag, of these cells alone.
  static int GetLongestLinkCountForGivenBoardCells(const BoardCells& /*boardCells*/, bool /*shouldUseControlGroup*/) {
    return 0;
  }
};
