#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"

// Saves which connect-items levels the player has finished and whether the mode was explained.
struct ConnectItemsGameModeSaveData {
  static inline std::vector<int> _playedConnectItemsGameModeLevels;  // the player's level numbers
  static inline bool _isTutorialShown = false;

  static void AddCurrentLevelToPlayedConnectItemsGameModeLevels();
  static bool IsCurrentLevelConnectItemsGameModeLevelPlayed();
  static bool IsTutorialShown() { return _isTutorialShown; }
  static void SetTutorialShown() { _isTutorialShown = true; }

  static constexpr MergeRule Merging[] = {{Merge::Grows, "*"}};
  BOOST_DESCRIBE_CLASS(ConnectItemsGameModeSaveData, (), (_playedConnectItemsGameModeLevels, _isTutorialShown), (), ())
};
