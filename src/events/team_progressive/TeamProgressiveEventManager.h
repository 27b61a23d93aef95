#pragma once
#include "events/framework/ATeamEventManager.h"
#include "events/team_progressive/TeamProgressiveEventData.h"
#include "meta/rewards/RewardClaim.h"

// The names that ATeamEventManager needs for the team's progressive event.
struct PinParty {
  using State = TeamProgressiveEventState;
  using SaveData = TeamProgressiveEventSaveData;
  using StateUpdated = TeamProgressiveEventStateUpdated;
  using Timer = TeamProgressiveEventTimer;

  using Settings = TeamProgressiveEventRemoteConfigs;
  static bool IsActive() { return Settings::TeamProgressiveEventIsActive; }
  static int UnlockLevel() { return Settings::TeamProgressiveUnlockLevel; }
  static constexpr int LevelsAheadAfterWin = 0;
  static FloatingRewardSource::DifficultyGains PointsByDifficulty() {
    return {Settings::NLevelTeamProgressiveGain, Settings::HLevelTeamProgressiveGain,
            Settings::VHLevelTeamProgressiveGain};
  }
  static std::string& ScoreEventId() { return SaveData::LastEventID; }  // to which the unsent points belong
};

// Runs the team's progressive event. The members of a team win pins with their levels, three chests open at rising team
// scores, and at the end the members are ranked. The rewards of one event can be collected until the next one ends.
class TeamProgressiveEventManager : public ATeamEventManager<TeamProgressiveEventManager, PinParty> {
 public:
  using View = TeamProgressiveEventLeaderboardLocalData;

  bool DataIsDirtyAndRequiresUpdate = false;  // the next request must reach the backend

  const View& EventData() const { return _eventData; }
  bool JoinedCurrentEvent() const { return _joinedCurrentEvent; }

  // These tell about the previous event while its rewards wait, otherwise about the current one.
  int Step() const;      // the number of chests that the team has reached
  int Progress() const;  // the team's pins
  int IndividualProgress() const override;
  int PlayerRank() const;  // from 1; 0: not in the list
  bool IsStepClaimed(int step) const;

  std::vector<std::vector<EventTypeAmount>> StepRewards() const;  // of each chest
  std::vector<int> StepProgresses() const;                        // the team scores that open them
  const std::vector<TeamProgressiveEventReward>& IndividualRewards() const { return _eventData.leaderboardRewards; }
  EventTypeAmount GetRewardTypeAndCount(int rank) const;

  // Passes the event, which is fetched if it is forced or no longer fresh. Null: there is none, or the fetch has
  // failed.
  void GetDataFromBackend(bool forceUpdate, const Action<const View*>& callback);

  void ClaimReward(int step, const Action<bool>& callback);  // opens a chest, from 1
  // After an event: opens every chest that was reached and collects the reward of the rank. Reports once, whether
  // anything was granted.
  void ClaimIndividualReward(const Action<bool>& callback);
  void AskForReward(const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer);
  void FindOutAboutReward(const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer);

  KnotwellEventType EventType() const override { return KnotwellEventType::TeamProgressiveEvent; }
  ManagerIdentifierName GetManagerIdentifierName() const override {
    return ManagerIdentifierName::TeamProgressiveEvent;
  }
  Game::MenuRewards::MenuRewardsAcquireType GetEventMenuRewardType(int step) override;
  bool CanShowInMainMenu(EventButtonShowType type) override;
  bool CanPlayEarnAnimationAfterLevelFinished() override;
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType type) override;
  bool CanShowAutoPopup() const override;

 protected:
  float QueryToBackendIntervalSeconds() const override { return 67; }
  void FetchDataFromBackend() override { GetDataFromBackend(true, {}); }
  void SendScoreToBackend(int amount, const Action<bool>& onComplete) override;
  void FetchScore(const Action<std::optional<int>>& onFetched) override;
  bool CanEarnPoints() const override { return _joinedCurrentEvent; }
  void ForgetEvent() override;

 private:
  const TeamProgressiveEventResult& ShownEvent() const;
  bool IsRunning() const;

  void DetermineState();
  void Fetch(const Action<const View*>& callback);
  void Apply(const TeamProgressiveEventLeaderboard& answer);
  void SettlePins();
  void ShowJoinPopup();

  bool CanClaim() const;
  std::vector<RewardClaim> OpenClaims();
  // `look` is the chest that the popup shows.
  RewardClaim Claim(int reward, const std::vector<EventTypeAmount>& rewards, int look);
  // The event that a claim belongs to, and the number of the reward there. Null: the backend no longer tells about it.
  std::pair<TeamProgressiveEventResult*, int> FindReward(const std::string& claim);

  View _eventData;
  bool _joinedCurrentEvent = false;
  bool _hasShownAutoJoinPopupForThisSession = false, _hasShownAutoSuccessPopupForThisSession = false;
  DateTime _lastFetchTime;

  using Base = ATeamEventManager;
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventManager, (Base), (), (), ())
};
