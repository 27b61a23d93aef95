#pragma once
#include "engine/text/LocalisedText.h"
#include "events/framework/OnlineBaseEventManager.h"
#include "events/team_progressive/TeamProgressiveEventData.h"
#include "meta/rewards/RewardClaim.h"

// Runs the team's progressive event. The members of a team win pins with their levels, three chests open at rising team
// scores, and at the end the members are ranked. The rewards of one event can be collected until the next one ends.
class TeamProgressiveEventManager : public OnlineBaseEventManager<TeamProgressiveEventManager> {
 public:
  using View = TeamProgressiveEventLeaderboardLocalData;
  using State = TeamProgressiveEventState;

  Engine::LocalisedText eventTitle;
  // What the player is told when pins came too late, and when he leaves a team that owes him something.
  Engine::LocalisedText latePinsString, pinsStayString, rewardsWaitString;

  bool DataIsDirtyAndRequiresUpdate = false;  // the next request must reach the backend

  State EventState() const { return _eventState; }
  const View& EventData() const { return _eventData; }
  bool JoinedCurrentEvent() const { return _joinedCurrentEvent; }
  bool GainedProgressLastLevel() const { return _gainedProgressLastLevel; }
  bool HasRewardFromPreviousEvent() const { return _eventState == State::HasRewardFromPrevious; }
  bool HasRewardFromCurrentEvent() const { return _eventState == State::HasRewardFromCurrent; }

  // These tell about the previous event while its rewards wait, otherwise about the current one.
  int Step() const;      // the number of chests that the team has reached
  int Progress() const;  // the team's pins
  int IndividualProgress() const;
  int PlayerRank() const;  // from 1; 0: not in the list
  bool IsStepClaimed(int step) const;

  std::vector<std::vector<EventTypeAmount>> StepRewards() const;  // of each chest
  std::vector<int> StepProgresses() const;                        // the team scores that open them
  const std::vector<TeamProgressiveEventReward>& IndividualRewards() const { return _eventData.leaderboardRewards; }
  bool HasIndividualReward() const;
  EventTypeAmount GetRewardTypeAndCount(int rank) const;

  // Passes the event, which is fetched if it is forced or no longer fresh. Null: there is none, or the fetch has
  // failed.
  void GetDataFromBackend(bool forceUpdate, const Action<const View*>& callback);
  static void CheckUnlock();

  void ClaimReward(int step, const Action<bool>& callback);  // opens a chest, from 1
  // After an event: opens every chest that was reached and collects the reward of the rank. Reports once, whether
  // anything was granted.
  void ClaimIndividualReward(const Action<bool>& callback);

  KnotwellEventType EventType() const override { return KnotwellEventType::TeamProgressiveEvent; }
  int UnlockLevel() const override { return TeamProgressiveEventRemoteConfigs::TeamProgressiveUnlockLevel; }
  ManagerIdentifierName GetManagerIdentifierName() const override {
    return ManagerIdentifierName::TeamProgressiveEvent;
  }
  float GetEventPriority() override;
  Game::MenuRewards::MenuRewardsAcquireType GetEventMenuRewardType(int step) override;
  bool CanShowInMainMenu(EventButtonShowType type) override;
  bool CanPlayEarnAnimationAfterLevelFinished() override;
  bool WillMakeActionAfterMenuRewards() override;
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType type) override;

  void OnCreated() override;

 protected:
  float QueryToBackendIntervalSeconds() const override { return 67; }
  void FetchDataFromBackend() override { GetDataFromBackend(true, {}); }
  void SendScoreToBackend(int amount, const Action<bool>& onComplete) override;
  void FetchScore(const Action<>& onComplete) override;
  void OnLoadingCompleted() override;
  void OnLevelFinished(bool isSuccess) override;
  void GameIsClosedOrCrashedOnGameplay() override {}

 private:
  const TeamProgressiveEventResult& ShownEvent() const;
  TeamProgressiveEventResult* FindEvent(const std::string& eventID);
  bool IsRunning() const;

  void SetEventState(State state);
  void DetermineState();
  void Fetch(const Action<const View*>& callback);
  void Apply(const TeamProgressiveEventLeaderboard& answer, int fetchMark);
  void SettlePins(int fetchMark);
  Engine::Task<> CountDown(int seconds);
  void OnTeamLeft();

  bool CanShowAutoPopup() const;
  void ShowJoinPopup();

  bool CanClaim() const;
  std::vector<RewardClaim> OpenClaims();
  // `look` is the chest that the popup shows.
  RewardClaim Claim(int reward, const std::vector<EventTypeAmount>& rewards, int look);
  void SendClaim(const std::string& eventID, int reward, bool isPrevious, const Action<ClaimAnswer>& onAnswer);
  std::vector<std::string> CollectedClaims() const;  // their ids

  View _eventData;
  State _eventState = State::Unavailable;
  bool _joinedCurrentEvent = false, _gainedProgressLastLevel = false;
  bool _hasShownAutoJoinPopupForThisSession = false, _hasShownAutoSuccessPopupForThisSession = false;
  std::optional<DateTime> _lastFetchTime;
  int _changes = 0;  // made since the start; an answer from before the last one is out of date
  Engine::Routine _eventTimer;
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventManager, (Component),
                       (eventTitle, latePinsString, pinsStayString, rewardsWaitString), (), ())
};
