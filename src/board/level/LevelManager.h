#pragma once
#include "board/level/Level.h"
#include "foundation/managers/ManagerBase.h"

// Knows the levels and the one that is being played.
class LevelManager : public ManagerBase<LevelManager> {
 public:
  Ref<Level> CurrentLevel() const { return _currentLevel; }
  void PrepareEndlessLeagueLevels() {}

 protected:
  void ResetStaticVariables() override {}

 private:
  Ref<Level> _currentLevel;
};
