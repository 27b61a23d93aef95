#pragma once
#include <string>
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "sdk/core/save/MergeRule.h"

// The records of the streak voyage: the backend's answer, the remote config and what is saved.

enum class StreakVoyageEventUserStatus : int { levelNotEnough, notjoined, joined, rewarded, closed, lose };
BOOST_DESCRIBE_ENUM(StreakVoyageEventUserStatus, levelNotEnough, notjoined, joined, rewarded, closed, lose)

enum class WinstreakEventInfoPopupType : int { Default, Foreshadow };
BOOST_DESCRIBE_ENUM(WinstreakEventInfoPopupType, Default, Foreshadow)

struct StreakVoyageEventUser {
  std::string userID, fbID, username;
  int score = 0;  // levels won in a row
  BOOST_DESCRIBE_CLASS(StreakVoyageEventUser, (), (userID, fbID, username, score), (), ())
};

struct StreakVoyageEventRewardTypeAmount {
  std::string reward;
  int count = 0;
  BOOST_DESCRIBE_CLASS(StreakVoyageEventRewardTypeAmount, (), (reward, count), (), ())
};

// One stage.
struct StreakVoyageEventReward {
  std::vector<StreakVoyageEventRewardTypeAmount> rewards;
  int groupSize = 0;
  int target = 0;  // levels to win in a row
  int step = 0;
  BOOST_DESCRIBE_CLASS(StreakVoyageEventReward, (), (rewards, groupSize, target, step), (), ())
};

struct StreakVoyageEventInformation {
  std::string groupID;
  std::vector<StreakVoyageEventReward> leaderboardRewards;  // by stage
  std::vector<StreakVoyageEventUser> leaderboardUsers;
  int remainingTime = 0;  // seconds, when the answer was sent
  StreakVoyageEventUserStatus userStatus = {};
  int userStep = -1;  // the stage, from 1; -1: there was no answer since the game has started
  std::string winnerUser;
  int statusCode = -1;
  std::string statusMsg;
  int eventID = 0;

  // The rewards of a stage, counted from 0. There are none for a stage that does not exist.
  std::vector<Game::MenuRewards::EventTypeAmount> GetConvertedRewards(int stageIndex) const;

  BOOST_DESCRIBE_CLASS(StreakVoyageEventInformation, (),
                       (groupID, leaderboardRewards, leaderboardUsers, remainingTime, userStatus, userStep, winnerUser,
                        statusCode, statusMsg, eventID),
                       (), ())
};

struct StreakVoyageRemoteSettings {
  static inline bool StreakVoyageEventActive = true;
  static inline int StreakVoyageEventLevel = 51;
  BOOST_DESCRIBE_CLASS(StreakVoyageRemoteSettings, (), (StreakVoyageEventActive, StreakVoyageEventLevel), (), ())
};

// The members mean the same as those of LevelRaceSaveData.
struct StreakVoyageSaveData {
  static inline bool JoinedAnyStreakEventBefore = false, IsSentFinishEvent = false;
  static inline int LastAvailableEventCount = 0, JoinedEventCount = 0, LastEventID = 0;
  static inline int AutoJoinPopupShowCountForCurrentEventID = 0;
  static inline bool IsAutoFailPopupShownForCurrentEvent = false, IsAutoSuccessPopupShownForCurrentEvent = false;
  static inline StreakVoyageEventInformation LastEventInfo;
  static constexpr MergeRule Merging[] = {{Merge::OfDevice, "*"}};
  BOOST_DESCRIBE_CLASS(StreakVoyageSaveData, (),
                       (JoinedAnyStreakEventBefore, LastAvailableEventCount, JoinedEventCount, IsSentFinishEvent,
                        LastEventID, AutoJoinPopupShowCountForCurrentEventID, IsAutoFailPopupShownForCurrentEvent,
                        IsAutoSuccessPopupShownForCurrentEvent, LastEventInfo),
                       (), ())
};
