#pragma once
#include "engine/base/Describe.h"

// Conditional is an offer's popup that a level-end condition has earned.
BOOST_DEFINE_ENUM_CLASS(AutoPopTriggerType, AutoPop, Conditional)

// Which of its popups an event opens by itself. "UnlockedAndNewSession" stands for the join popup.
BOOST_DEFINE_ENUM_CLASS(AutoPopType, Inactive, UnlockedAndNewSession, UnlockedAndNewSessionAndSuccess,
                        UnlockedAndNewSessionAndSuccessAndFail, SuccessOnly, SuccessAndFail)

// The popups that a remote value of this type allows.
struct AutoPopKinds {
  bool Join, Success, Fail;

  explicit constexpr AutoPopKinds(int type)
      : Join(type >= 1 && type <= 3), Success(type >= 2 && type <= 5), Fail(type == 3 || type == 5) {}
};

// What started the current pass of automatic popups.
enum class EventSystemState { SessionStart = 1, LevelEndWin = 2, LevelEndLose = 3 };

// The numbers are the terms of the remote condition strings.
enum class ConditionTriggeredAutoPopType : int {
  Inactive = 0,
  OnLevelFailed = 1,
  OnInfiniteBoostersExpired = 2,
  OnReachedZeroBoosters = 3,
  OnReachedZeroSuperPowers = 4,
  OnReachedZeroHealth = 5,
  OnInfiniteLivesExpired = 6,
  OnReachedLowGold = 7
};

// An offer that may also pop up because of the player's situation at a level end.
class IConditionalAutoPopManagers {
 public:
  virtual ~IConditionalAutoPopManagers() = default;
  virtual int GetConditionalAutoPopRemainingLevelsToShow() = 0;  // 0 or less: it may pop up now
};
