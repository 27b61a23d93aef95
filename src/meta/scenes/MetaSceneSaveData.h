#pragma once

// How far the player has built; not saved yet.
struct MetaSceneSaveData {
  static inline bool _isCutsceneShown = false;
};
