#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "foundation/Names.h"
#include "sdk/core/save/MergeRule.h"

BOOST_DEFINE_ENUM_CLASS(SevenStreakEventState, Locked, AvailableForJoining, Joined, FinishedFail, FinishedSuccess,
                        NotAvailable)

// The name and avatar of one simulated player of the climb.
struct SevenStreakPlayerInfo {
  std::string PlayerName;
  bool HasPremium = false;
  std::string TeamLogo;  // empty without a team
  int ProfileFrameBorderSpriteIndex = 0, ProfileFrameNoTeamInnerSpriteIndex = 0;

  BOOST_DESCRIBE_CLASS(SevenStreakPlayerInfo, (),
                       (PlayerName, HasPremium, TeamLogo, ProfileFrameBorderSpriteIndex,
                        ProfileFrameNoTeamInnerSpriteIndex),
                       (), ())
};

// The saved state of the seven streak event. The data of a climb stays until the next one is joined. Dates are in UTC.
struct SevenStreakEventSaveData {
  static constexpr DateTime MinimumDate = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);
  static constexpr DateTime MaximumDate = std::chrono::sys_days(std::chrono::year(9999) / 12 / 31);

  static inline SevenStreakEventState state = SevenStreakEventState::Locked;
  static inline DateTime endDateUTCTime = MinimumDate;
  static inline int currentIndex = 0;             // steps climbed
  static inline int remainingTotalUserCount = 0;  // includes the player while the player is in the climb
  static inline DateTime nextEventStartDateUTCTime = MinimumDate;
  static inline int ProfileFrameNoTeamInnerSpriteIndex = -1;  // the player's avatar; -1 until it is drawn
  static inline int ProfileFrameOuterSpriteIndex = -1;
  static inline std::vector<SevenStreakPlayerInfo> otherPlayerInfos;
  static inline DateTime eventAutoPopupDisplayedDateUTCTime = MinimumDate;
  static inline std::int64_t lastJointEventId = 0;
  static inline int eventJoinCount = 0;  // joins within the period lastJointEventId
  static inline int successSessionId = 0;
  static inline DateTime successDateTime = MinimumDate;
  static inline bool IsTutorialShown = false;
  static inline DateTime lastGamePlayEnterUTCDateTime = MaximumDate;

  static void Save();  // at the end of the frame, in one transaction with the level result and the prize

  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "lastJointEventId eventJoinCount currentIndex"},
      {Merge::InRun,
       "state endDateUTCTime remainingTotalUserCount nextEventStartDateUTCTime otherPlayerInfos successSessionId "
       "successDateTime lastGamePlayEnterUTCDateTime ProfileFrameNoTeamInnerSpriteIndex ProfileFrameOuterSpriteIndex"},
      {Merge::Grows, "eventAutoPopupDisplayedDateUTCTime IsTutorialShown"}};
  BOOST_DESCRIBE_CLASS(SevenStreakEventSaveData, (),
                       (state, endDateUTCTime, currentIndex, remainingTotalUserCount, nextEventStartDateUTCTime,
                        ProfileFrameNoTeamInnerSpriteIndex, ProfileFrameOuterSpriteIndex, otherPlayerInfos,
                        eventAutoPopupDisplayedDateUTCTime, lastJointEventId, eventJoinCount, successSessionId,
                        successDateTime, IsTutorialShown, lastGamePlayEnterUTCDateTime),
                       (), ())
};

using SevenStreakSave = SevenStreakEventSaveData;
