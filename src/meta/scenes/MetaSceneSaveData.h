#pragma once
#include <vector>

// How far the player has built; not saved yet.
struct MetaSceneSaveData {
  static inline bool _isCutsceneShown = false;
  static inline std::vector<int> _completedTaskIds;
  static int GetMetaSceneLevel() { return 1; }  // STAND-IN: no scene is ever completed
};
