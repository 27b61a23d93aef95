#pragma once
#include "board/grid/BoardSettings.h"
#include "board/level/LevelManager.h"

// Gives players who lose often more moves. It does not yet: every level keeps its own.
class RdsManager {
 public:
  // -1 stands for the level that is being played, and for its own moves.
  static int GetMoveCountForCurrentLevel(int /*levelToTest*/, int moveCountToTest) {
    if (BoardSettings::GetTesterMoveActiveStatus()) return 0;
    return moveCountToTest != -1 ? moveCountToTest : LevelManager::Instance()->CurrentLevel()->maxMoveCount;
  }
};
