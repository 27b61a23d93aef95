#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Time.h"
#include "foundation/economy/EventTypeAmount.h"
#include "meta/rewards/EventLives.h"
#include "sdk/backend/LeaderboardRecords.h"
#include "sdk/core/save/MergeRule.h"

// The records of the badge race: the backend's answer, the remote config and what is saved.

enum class BadgeRaceEventUserStatus : int {
  levelNotEnough,
  notjoined,
  joined,
  rewarded,
  await,
  closed,
  waitingForResult
};
BOOST_DESCRIBE_ENUM(BadgeRaceEventUserStatus, levelNotEnough, notjoined, joined, rewarded, await, closed,
                    waitingForResult)

enum class BadgeRaceInfoPopupType : int { Default, Foreshadow };
BOOST_DESCRIBE_ENUM(BadgeRaceInfoPopupType, Default, Foreshadow)

struct BadgeRaceEventUser : LeaderboardFriend {
  int badge = 0;
  std::string teamID, teamName, teamLogo, logoFrameID, usernameEffectID;
  BOOST_DESCRIBE_CLASS(BadgeRaceEventUser, (LeaderboardFriend),
                       (badge, teamID, teamName, teamLogo, logoFrameID, usernameEffectID), (), ())
};

struct BadgeRaceEventRewardTypeAmount {
  std::string reward;
  int count = 0;
  BOOST_DESCRIBE_CLASS(BadgeRaceEventRewardTypeAmount, (), (reward, count), (), ())
};

struct BadgeRaceEventReward {
  int rank = 0;
  std::vector<BadgeRaceEventRewardTypeAmount> rewards;

  std::vector<Game::MenuRewards::EventTypeAmount> GetEventTypeAmounts() const;
  BOOST_DESCRIBE_CLASS(BadgeRaceEventReward, (), (rank, rewards), (), ())
};

struct BadgeRaceEventInformation {
  static constexpr int UnknownEvent = -1;

  std::optional<std::vector<BadgeRaceEventUser>> leaderboardUsers{
      std::in_place};  // null: only the finished race counts
  std::vector<BadgeRaceEventUser> prevLeaderboardUsers;
  int remainingTime = 0;  // seconds, at the time of the answer
  BadgeRaceEventUserStatus userStatus = BadgeRaceEventUserStatus::closed;
  Engine::DateTime finishTime = {};  // UTC, computed when the answer arrives
  std::vector<BadgeRaceEventReward> leaderboardRewards;
  int statusCode = 0;
  int eventID = UnknownEvent;  // of the race that runs, or ran last

  const std::vector<BadgeRaceEventUser>& Users() const {
    return leaderboardUsers ? *leaderboardUsers : prevLeaderboardUsers;
  }
  std::string ToString() const;  // for logs
  BOOST_DESCRIBE_CLASS(BadgeRaceEventInformation, (),
                       (leaderboardUsers, prevLeaderboardUsers, remainingTime, userStatus, leaderboardRewards,
                        statusCode, eventID),
                       (), ())
};

struct BadgeRaceEventRemoteSettings {
  static inline bool BadgeRaceEventIsActive = true;
  static inline int BadgeRaceEventUnlockLevel = 25;
  static inline int BadgeRaceUnlimitedHealthDurationSeconds = 1800;  // granted on joining
  static inline std::vector<int> WinStreakMultipliers{1, 2, 4, 6, 10};

  static std::vector<int> Multipliers() { return WinStreakMultipliers.empty() ? std::vector{1} : WinStreakMultipliers; }
  BOOST_DESCRIBE_CLASS(BadgeRaceEventRemoteSettings, (),
                       (BadgeRaceEventIsActive, BadgeRaceEventUnlockLevel, BadgeRaceUnlimitedHealthDurationSeconds,
                        WinStreakMultipliers),
                       (), ())
};

struct BadgeRaceEventSaveData {
  static constexpr int WfrEtaSeconds = 180;

  static inline bool _isNonRewardedLeaderboardShown = false;  // the result of a race without a reward was shown
  static inline int _wfrEtaRemainingSeconds = WfrEtaSeconds;  // countdown shown while results are awaited
  static inline int BadgeRaceEventWinStreakCount = 0, BadgeRaceEventPreviousWinStreakCount = 0;
  static inline int PreviouslyShownMultiplierIndex = -1;  // where the popup's marker stands
  static inline int AutoSuccessPopupShowCountForCurrentEventID = 0;
  static inline bool IsJoinRewardOwed = false;  // The game can be closed between joining and the reward.
  static inline std::string JoinRewardClaim;    // names the reward on all devices of the player
  static inline EventLives JoinReward;
  // As last fetched. The badges that were not sent yet belong to it, though another device may be in the next race.
  static inline int LastEventID = BadgeRaceEventInformation::UnknownEvent;

  static void Save();  // at the end of the frame
  static bool IsNonRewardedLeaderboardShown() { return _isNonRewardedLeaderboardShown; }
  static void UpdateNonRewardedLeaderboardShownState(bool value);
  static int WfrEtaRemainingSeconds() { return _wfrEtaRemainingSeconds; }
  static void ResetWfrEtaRemainingSeconds() { _wfrEtaRemainingSeconds = WfrEtaSeconds; }
  static void DecreaseWfrEtaRemainingSeconds() {
    if (--_wfrEtaRemainingSeconds <= 0) ResetWfrEtaRemainingSeconds();
  }
  static constexpr MergeRule Merging[] = {{Merge::OfDevice, "*"}};
  BOOST_DESCRIBE_CLASS(BadgeRaceEventSaveData, (),
                       (_isNonRewardedLeaderboardShown, _wfrEtaRemainingSeconds, BadgeRaceEventWinStreakCount,
                        BadgeRaceEventPreviousWinStreakCount, PreviouslyShownMultiplierIndex,
                        AutoSuccessPopupShowCountForCurrentEventID, IsJoinRewardOwed, JoinRewardClaim, JoinReward,
                        LastEventID),
                       (), ())
};
