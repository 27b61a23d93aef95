#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"
#include "sdk/core/save/MergeRule.h"

BOOST_DEFINE_ENUM_CLASS(RushEventState, AvailableForJoining, Joined, Finished)
BOOST_DEFINE_ENUM_CLASS(RushEventRaceBotType, Winner, Runner, Boomer, Loser)

// One participant of the rush race.
struct RushEventPlayerInformation {
  std::string playerId, playerName, playerTeamName;
  float playerPoint = 0;
  float playerLastPoint = 0;  // the last gain
  int spriteIndex = 0;

  virtual ~RushEventPlayerInformation() = default;
  virtual int GetPlayerPoint() const;  // as it is shown and ranked
  int GetLastGain() const;
  void AddPoint(float gain) { playerPoint += playerLastPoint = gain; }

  static constexpr MergeRule Merging[] = {{Merge::Grows, "playerPoint"}};
  BOOST_DESCRIBE_CLASS(RushEventPlayerInformation, (),
                       (playerId, playerName, playerTeamName, playerPoint, playerLastPoint, spriteIndex), (), ())
};

// A simulated rival. It has a head start and gains a share of whatever the player gains.
struct RushEventRaceBotPlayerInformation : RushEventPlayerInformation {
  float startPoint = 0;
  RushEventRaceBotType rushEventRaceBotType = RushEventRaceBotType::Winner;

  int GetPlayerPoint() const override;
  float GetRaceBotStartPoint() const;  // a random value within the range of its kind
  float GetRaceBotBehaviourMultiplier() const;
  void UpdateRaceBotPoint(float gain) { AddPoint(GetRaceBotBehaviourMultiplier() * gain); }

  BOOST_DESCRIBE_CLASS(RushEventRaceBotPlayerInformation, (RushEventPlayerInformation),
                       (startPoint, rushEventRaceBotType), (), ())
};

// The saved record of the current rush race.
struct RushEventInformationData {
  RushEventState rushEventState = RushEventState::AvailableForJoining;
  DateTime rushEventJointDateTime, rushEventEndDateTime;  // UTC
  std::vector<RushEventRaceBotPlayerInformation> rushEventBotPlayerInformations;
  std::optional<RushEventPlayerInformation> rushEventMyPlayerInformation;
  std::vector<PieceType> rushEventRewardPieceTypes;
  bool isFinishedStateObservedFromUser = false, isRushEventJoinPopupClosed = false;
  std::string claimId;  // names the race in its claims and in RushEventSaveData::WonRaces

  void ResetData();  // keeps the player's entry
  void Initialize(DateTime joinTime, RushEventState state, int durationSeconds, RushEventPlayerInformation player,
                  std::vector<RushEventRaceBotPlayerInformation> bots, std::vector<PieceType> rewardPieceTypes);

  // Best first, and the player last among equals. The ranking is derived, so it is the same after a restart.
  std::vector<const RushEventPlayerInformation*> GetAllPlayers() const;
  int GetMyPlayerRank() const;  // 1 in a race that was never joined
  bool IsMyPlayer(const RushEventPlayerInformation& entry) const;
  std::string GetShownName(const RushEventPlayerInformation& entry) const;  // for the player the current username
  void IncreaseMyPlayerPoint(int score);                                    // The double-rewards boost applies here.

  // Also before the end, if no rival can catch up: a race of another device may take the place of this one until then.
  bool IsWon() const;
  bool CanPlayerGetRewards() const;
  void SetRewardClaimed();
  std::chrono::microseconds GetRemainingTimeForRushEvent() const;
  void CatchUpWithClock();  // it may have been ahead when the player joined
  bool IsRushEventEndDateTimePassed() const { return GetRemainingTimeForRushEvent().count() == 0; }

  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "rushEventJointDateTime"},
      {Merge::GrowsInRun, "rushEventBotPlayerInformations rushEventMyPlayerInformation",
       RushEventPlayerInformation::Merging},
      {Merge::GrowsInRun, "rushEventState isFinishedStateObservedFromUser isRushEventJoinPopupClosed"}};
  BOOST_DESCRIBE_CLASS(RushEventInformationData, (),
                       (rushEventState, rushEventJointDateTime, rushEventEndDateTime, rushEventBotPlayerInformations,
                        rushEventMyPlayerInformation, rushEventRewardPieceTypes, isFinishedStateObservedFromUser,
                        isRushEventJoinPopupClosed, claimId),
                       (), ())
};
