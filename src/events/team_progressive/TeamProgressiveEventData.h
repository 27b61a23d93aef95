#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Time.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/records/BackendRecords.h"
#include "sdk/core/save/MergeRule.h"

// The records of the team's progressive event: the backend's answers, the remote config and what is saved.

BOOST_DEFINE_ENUM_CLASS(TeamProgressiveEventState, Unavailable, NotStarted, Started, HasRewardFromPrevious,
                        HasRewardFromCurrent, WaitingForResults, Ended, HasNoTeam)

struct TeamProgressiveEventRemoteConfigs {
  static inline bool TeamProgressiveEventIsActive = true;
  static inline int TeamProgressiveUnlockLevel = 23;
  static inline int NLevelTeamProgressiveGain = 1, HLevelTeamProgressiveGain = 2, VHLevelTeamProgressiveGain = 3;
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventRemoteConfigs, (),
                       (TeamProgressiveEventIsActive, TeamProgressiveUnlockLevel, NLevelTeamProgressiveGain,
                        HLevelTeamProgressiveGain, VHLevelTeamProgressiveGain),
                       (), ())
};

struct TeamProgressiveEventSaveData {
  static inline bool _unlocked = false;
  static inline std::string _tutorialPopupShownEventID;  // the event that the player has been told about
  // The event that the counters of automatic popups belong to.
  static inline std::string AutoPoppedEventID = "-2";
  static inline int AutoJoinPopupShowCountForCurrentEventID = 0, AutoSuccessPopupShowCountForCurrentEventID = 0,
                    AutoFailPopupShowCountForCurrentEventID = 0;
  static inline std::string LastEventID;  // of the last successful fetch

  static void Save();  // at the end of the frame
  static void StartCounting(const std::string& eventID);

  static constexpr MergeRule Merging[] = {
      {Merge::Grows, "_unlocked"},
      {Merge::OfDevice, "LastEventID"},  // its unsent pins belong to it
      {Merge::Newest,
       "_tutorialPopupShownEventID AutoPoppedEventID AutoJoinPopupShowCountForCurrentEventID "
       "AutoSuccessPopupShowCountForCurrentEventID AutoFailPopupShowCountForCurrentEventID"}};
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventSaveData, (),
                       (_unlocked, _tutorialPopupShownEventID, AutoPoppedEventID,
                        AutoJoinPopupShowCountForCurrentEventID, AutoSuccessPopupShowCountForCurrentEventID,
                        AutoFailPopupShowCountForCurrentEventID, LastEventID),
                       (), ())
};

// The content of a chest, or what a rank gets.
struct TeamProgressiveEventReward {
  int rank = 0;
  std::string reward;
  int count = 0;
  bool claimed = false;

  Game::MenuRewards::EventTypeAmount GetEventTypeAmount() const;
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventReward, (), (rank, reward, count, claimed), (), ())
};

struct ChestRewards {
  std::vector<TeamProgressiveEventReward> rewards;
  int chest = 0;   // from 1
  int target = 0;  // the team score that opens it
  BOOST_DESCRIBE_CLASS(ChestRewards, (), (rewards, chest, target), (), ())
};

struct TeamProgressiveEventParticipants {
  std::string userID, username;
  int pin = 0;  // -1: does not take part
  std::string logoFrameID, usernameEffectID, fbID;
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventParticipants, (),
                       (userID, username, pin, logoFrameID, usernameEffectID, fbID), (), ())
};

// The chests that the player has opened.
struct ChestCollectInfo {
  bool chest_1 = false, chest_2 = false, chest_3 = false;

  bool* Flag(int chest) { return chest == 1 ? &chest_1 : chest == 2 ? &chest_2 : chest == 3 ? &chest_3 : nullptr; }
  BOOST_DESCRIBE_CLASS(ChestCollectInfo, (), (chest_1, chest_2, chest_3), (), ())
};

// What the running and the previous event have in common.
struct TeamProgressiveEventResult {
  static constexpr int RankReward = 0, Chests = 3;  // The rewards are numbered: the chests from 1.

  std::string eventID;
  std::string teamName, teamLogo;                                  // the player may have left this team
  std::vector<TeamProgressiveEventParticipants> leaderboardUsers;  // best first
  int teamScore = 0;
  std::optional<ChestCollectInfo> chestCollect;
  std::string userStatus;  // "rewarded": a reward for the rank waits

  bool IsChestClaimed(int chest) const;
  void SetChestClaimed(int chest);
  bool HasRankReward() const { return userStatus == "rewarded"; }
  bool IsCollected(int reward) const { return reward == RankReward ? !HasRankReward() : IsChestClaimed(reward); }
  void SetCollected(int reward);
  int RankOf(const std::string& userID) const;  // from 1; 0: not in the list
  int PinsOf(const std::string& userID) const;
  // Whether the player may open one of the chests now.
  bool HasAnyUnclaimedChest(const std::vector<ChestRewards>& chests) const;
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventResult, (),
                       (eventID, teamName, teamLogo, leaderboardUsers, teamScore, chestCollect, userStatus), (), ())
};

struct PreviousTeamProgressiveInfo : TeamProgressiveEventResult {
  BOOST_DESCRIBE_CLASS(PreviousTeamProgressiveInfo, (TeamProgressiveEventResult), (), (), ())
};

struct TeamProgressiveEventLeaderboard : TeamProgressiveEventResult {
  std::vector<ChestRewards> chestRewards;  // in the order of their targets
  std::vector<TeamProgressiveEventReward> leaderboardRewards;
  std::optional<PreviousTeamProgressiveInfo> prev;
  int remainingTime = 0, remainingRewardedTime = 0;  // seconds; both 0: the results are not known yet
  int statusCode = 0;
  std::string statusMsg;
  std::string userEventStatus;  // "valid": takes part
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventLeaderboard, (TeamProgressiveEventResult),
                       (chestRewards, leaderboardRewards, prev, remainingTime, remainingRewardedTime, statusCode,
                        statusMsg, userEventStatus),
                       (), ())
};

struct TeamProgressiveEventSetPin {
  int lastTeamScore = 0, statusCode = 0;
  std::string statusMsg;
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventSetPin, (), (lastTeamScore, statusCode, statusMsg), (), ())
};

// The event as the game knows it; see TeamProgressiveEventManager::EventData.
struct TeamProgressiveEventLeaderboardLocalData : TeamProgressiveEventResult {
  TeamProgressiveEventLeaderboardLocalData() = default;
  explicit TeamProgressiveEventLeaderboardLocalData(const TeamProgressiveEventLeaderboard& answer);

  std::vector<ChestRewards> chestRewards;
  std::vector<TeamProgressiveEventReward> leaderboardRewards;
  std::optional<PreviousTeamProgressiveInfo> prev;
  Engine::DateTime endDate, rewardEndDate;  // local time
  bool waitingForResults = false;

  bool CurrentEventHasAnyUnclaimedChest() const { return HasAnyUnclaimedChest(chestRewards); }
  // The previous event has no chests of its own in the answers, so those of the current one count.
  bool PrevEventHasAnyUnclaimedChest() const { return prev && prev->HasAnyUnclaimedChest(chestRewards); }
};

// The members in three groups, each in the backend's order.
class TeamProgressiveEventUtils {
 public:
  using Leaderboard = TeamProgressiveEventLeaderboardLocalData;
  using Participants = std::vector<TeamProgressiveEventParticipants>;

  static Participants GetContributors(const Leaderboard& leaderboard, bool previous);
  static Participants GetNonContributors(const Leaderboard& leaderboard, bool previous);  // have no pins yet
  static Participants GetNonParticipants(const Leaderboard& leaderboard, bool previous);  // collect for another team
};
