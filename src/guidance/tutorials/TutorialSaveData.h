#pragma once
#include "engine/base/Describe.h"

// Which tutorials the player has seen.
struct TutorialSaveData {
  static inline bool _isTileBreakerTutorialCompleted = false;
  static inline bool _isRowBreakerTutorialCompleted = false;
  static inline bool _isColumnBreakerTutorialCompleted = false;
  static inline bool IsPropellerTutorialCompleted = false;
  static inline bool _isBoosterTutorialCompleted = false;
  static inline bool _isWinStreakTutorialShown = false;
  static inline bool _isProgressiveRewardsTutorialShown = false;

  static void SetBoosterTutorialCompleted();
  static void SetProgressiveRewardsTutorialCompleted() { _isProgressiveRewardsTutorialShown = true; }

  // Whoever is past the level of a tutorial needs it no more.
  static void MarkPassedPropellerTutorial();
  static void MarkPassedSuperPowerTutorials();

  BOOST_DESCRIBE_CLASS(TutorialSaveData, (),
                       (_isTileBreakerTutorialCompleted, _isRowBreakerTutorialCompleted,
                        _isColumnBreakerTutorialCompleted, IsPropellerTutorialCompleted, _isBoosterTutorialCompleted,
                        _isWinStreakTutorialShown, _isProgressiveRewardsTutorialShown),
                       (), ())
};
