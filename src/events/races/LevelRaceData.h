#pragma once
#include <map>
#include <string>
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "sdk/core/save/MergeRule.h"

// The records of the level race: the backend's answer, the remote config and what is saved.

enum class LevelRaceEventUserStatus : int { levelNotEnough, notjoined, joined, rewarded, closed, lose };
BOOST_DESCRIBE_ENUM(LevelRaceEventUserStatus, levelNotEnough, notjoined, joined, rewarded, closed, lose)

enum class LevelRaceInfoPopupType : int { Default, Foreshadow };
BOOST_DESCRIBE_ENUM(LevelRaceInfoPopupType, Default, Foreshadow)

struct LevelRaceEventUser {
  std::string userID, fbID, username, teamID, teamLogo, teamName;
  int score = 0;  // levels won in this race
  BOOST_DESCRIBE_CLASS(LevelRaceEventUser, (), (userID, fbID, username, teamID, teamLogo, teamName, score), (), ())
};

struct LevelRaceEventRewardTypeAmount {
  int rank = 0;
  std::string reward;
  int count = 0;
  BOOST_DESCRIBE_CLASS(LevelRaceEventRewardTypeAmount, (), (rank, reward, count), (), ())
};

struct LevelRaceEventReward {
  std::vector<LevelRaceEventRewardTypeAmount> rewards;
  int target = 0;  // levels to win
  int groupSize = 0, groupBlock = 0;

  int FinishScore() const { return target > 0 ? target : 15; }

  BOOST_DESCRIBE_CLASS(LevelRaceEventReward, (), (rewards, target, groupSize, groupBlock), (), ())
};

// The ids of the first three who have reached the target.
struct WinnerUsers {
  std::string winner1, winner2, winner3;
  BOOST_DESCRIBE_CLASS(WinnerUsers, (), (winner1, winner2, winner3), (), ())
};

struct LevelRaceEventInformation {
  std::string groupID;
  LevelRaceEventReward leaderboardRewards;
  std::vector<LevelRaceEventUser> leaderboardUsers;
  int remainingTime = 0;  // seconds, when the answer was sent
  int statusCode = -1;
  std::string statusMsg;
  LevelRaceEventUserStatus userStatus = {};
  int userWinCount = -1;  // -1: there was no answer since the game has started
  WinnerUsers winnerUsers;
  int eventID = 0;

  // The rewards of the ranks 1 to 3.
  std::map<int, std::vector<Game::MenuRewards::EventTypeAmount>> GetConvertedRewards() const;

  BOOST_DESCRIBE_CLASS(LevelRaceEventInformation, (),
                       (groupID, leaderboardRewards, leaderboardUsers, remainingTime, statusCode, statusMsg, userStatus,
                        userWinCount, winnerUsers, eventID),
                       (), ())
};

struct LevelRaceRemoteSettings {
  static inline bool LevelRaceActive = true;
  static inline int LevelRaceActivateLevel = 25;
  BOOST_DESCRIBE_CLASS(LevelRaceRemoteSettings, (), (LevelRaceActive, LevelRaceActivateLevel), (), ())
};

struct LevelRaceSaveData {
  static inline bool JoinedAnyRaceEventBefore = false;
  static inline int LastAvailableEventCount = 0;  // the JoinedEventCount for which analytics knows of the race
  static inline int JoinedEventCount = 0;
  static inline bool IsSentFinishEvent = false;  // of the current race, to analytics
  static inline int LastEventID = 0;             // the race that the next count belongs to
  static inline int AutoJoinPopupShowCountForCurrentEventID = 0;
  static inline bool IsAutoFailPopupShownForCurrentEvent = false, IsAutoSuccessPopupShownForCurrentEvent = false;
  static inline LevelRaceEventInformation LastEventInfo;
  static constexpr MergeRule Merging[] = {{Merge::OfDevice, "*"}};
  BOOST_DESCRIBE_CLASS(LevelRaceSaveData, (),
                       (JoinedAnyRaceEventBefore, LastAvailableEventCount, JoinedEventCount, IsSentFinishEvent,
                        LastEventID, AutoJoinPopupShowCountForCurrentEventID, IsAutoFailPopupShownForCurrentEvent,
                        IsAutoSuccessPopupShownForCurrentEvent, LastEventInfo),
                       (), ())
};
