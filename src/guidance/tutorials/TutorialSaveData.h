/*
 * Keeps the tutorial progress in static members, so the whole program shares one copy and needs no
 * object. Flags are raised through the Set functions, which also request a save, or through the
 * MarkPassed functions, which do not. Nothing declared here lowers a flag again. The description
 * at the end must name each field that is to be seen by code that walks the record.
 */
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "foundation/Names.h"
#include "foundation/enums/AnalyticsWords.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/ItemTypes.h"
#include "sdk/core/save/MergeRule.h"

// The saved record of which tutorials the player has seen, and the counters of their analytics events.
struct TutorialSaveData {
  // Ids are added to these three when the level that showed them is won.
  static inline std::vector<int> ShownLevelElementIds;
  static inline std::vector<int> ShownSpecialPieces;
  static inline std::vector<int> ShownSpecialComboPieces;
  // A further super power needs a flag here, a case in SuperPowerTutorialFlag and a line in
  // MarkPassedSuperPowerTutorials.
  static inline bool _isTileBreakerTutorialCompleted = false;
  static inline bool _isRowBreakerTutorialCompleted = false;
  static inline bool _isColumnBreakerTutorialCompleted = false;
  // Raised in two ways: by SetPropellerTutorialCompleted with a save request, and by
  // MarkPassedPropellerTutorial without one.
  static inline bool IsPropellerTutorialCompleted = false;
  static inline bool IsTargetMoveReminderTutorialShown = false;
  static inline bool _isBoosterTutorialCompleted = false;
  static inline bool _isPlayButtonTutorialShown = false;
  static inline bool _isWinStreakTutorialShown = false;
  static inline bool _isProgressiveRewardsTutorialShown = false;
  static inline bool _isBonusLevelTutorialShown = false;
  static inline bool _isTeamTutorialShown = false;
  static inline std::map<std::string, int> _tutorialNameValues;      // the next step index, by TutorialStep name
  static inline std::map<std::string, int> _tutorialStepNameValues;  // the next occurrence number, by step name
  // Keyed by the number of the PieceType after UseCountKey has folded the variants, so look up
  // through GetSpecialPieceUseCount and not by the raw type.
  static inline std::map<int, int> SpecialPieceUseCounts;
  // One total for all combos, with no split by combo type.
  static inline int _specialComboPieceUseCount = 0;

  static bool IsPlayButtonTutorialShown() { return _isPlayButtonTutorialShown; }
  static bool IsWinStreakTutorialShown() { return _isWinStreakTutorialShown; }
  static bool IsProgressiveRewardsTutorialShown() { return _isProgressiveRewardsTutorialShown; }
  static bool IsBonusLevelTutorialShown() { return _isBonusLevelTutorialShown; }
  static bool IsTeamTutorialShown() { return _isTeamTutorialShown; }
  static bool IsSuperPowerTutorialCompleted(SuperPowerType type);

  // These setters pass their flag by reference to SetAndSave. A repeated call leaves the flag true
  // and just asks for another save.
  static void SetPropellerTutorialCompleted() { SetAndSave(IsPropellerTutorialCompleted); }
  static void SetBoosterTutorialCompleted() { SetAndSave(_isBoosterTutorialCompleted); }
  static void SetPlayButtonTutorialShown() { SetAndSave(_isPlayButtonTutorialShown); }
  static void SetWinStreakTutorialCompleted() { SetAndSave(_isWinStreakTutorialShown); }
  static void SetProgressiveRewardsTutorialCompleted() { SetAndSave(_isProgressiveRewardsTutorialShown); }
  static void SetBonusLevelTutorialShown() { SetAndSave(_isBonusLevelTutorialShown); }
  static void SetTeamTutorialShown() { SetAndSave(_isTeamTutorialShown); }
  static void SetTargetMoveReminderTutorialShown() { SetAndSave(IsTargetMoveReminderTutorialShown); }
  static void SetSuperPowerTutorialCompleted(SuperPowerType type);

  // Both counters start at 1.
  static int GetTutorialNameValue(TutorialStep step);
  // Overwrites the stored number and does not add to it. A caller that read 1 passes 2 to move on.
  static void UpdateTutorialNameValue(TutorialStep step, int value);
  static int GetTutorialStepNameValue(const std::string& stepName);
  static void UpdateTutorialStepNameValue(const std::string& stepName, int value);

  // Both rockets share one count, and so do all colour blasters.
  static void UpdateSpecialPieceUseCount(PieceType type);
  // A piece that was never counted gives 0, unlike the two counters above.
  static int GetSpecialPieceUseCount(PieceType type);
  static void IncrementSpecialComboPieceUseCount() { ++_specialComboPieceUseCount; }
  static int GetSpecialComboPieceUseCount() { return _specialComboPieceUseCount; }

  // A player who is past the level of a tutorial does not need it.
  static void MarkPassedPropellerTutorial();
  static void MarkPassedSuperPowerTutorials();

  // The flag must be a member of this record, because the save that follows covers this class
  // only.
  static void SetAndSave(bool& flag);

  // No field has a rule of its own; the single entry stands under "*".
  static constexpr MergeRule Merging[] = {{Merge::Grows, "*"}};
  // The macro records the members' names as text, so renaming a field also changes the name under
  // which it is described.
  BOOST_DESCRIBE_CLASS(TutorialSaveData, (),
                       (ShownLevelElementIds, ShownSpecialPieces, ShownSpecialComboPieces,
                        _isTileBreakerTutorialCompleted, _isRowBreakerTutorialCompleted,
                        _isColumnBreakerTutorialCompleted, IsPropellerTutorialCompleted,
                        IsTargetMoveReminderTutorialShown, _isBoosterTutorialCompleted, _isPlayButtonTutorialShown,
                        _isWinStreakTutorialShown, _isProgressiveRewardsTutorialShown, _isBonusLevelTutorialShown,
                        _isTeamTutorialShown, _tutorialNameValues, _tutorialStepNameValues, SpecialPieceUseCounts,
                        _specialComboPieceUseCount),
                       (), ())
};
