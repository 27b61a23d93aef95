#pragma once
#include "engine/text/LocalisedText.h"
#include "events/framework/OnlineBaseEventManager.h"
#include "events/team_battle/TeamBattleEventSaveData.h"
#include "events/team_battle/TeamBattleEventUtils.h"
#include "meta/rewards/RewardClaim.h"

struct TeamBattleSocialEvent;

// Runs the battle between teams. Each level that the player wins while it lasts adds maps to the player and the team.
// The teams of a group are ranked by their maps, and so are the members of a team; both ranks bring a reward, which can
// still be claimed while the next battle runs.
class TeamBattleEventManager : public OnlineBaseEventManager<TeamBattleEventManager> {
 public:
  Engine::LocalisedText eventTitle;                                           // of the reward popup
  Engine::LocalisedText mapsLostLocalizedString;                              // for maps that came too late
  Engine::LocalisedText mapsStayLocalizedString, rewardsWaitLocalizedString;  // for a player who leaves the team

  // That of the previous battle while its reward waits.
  const TeamBattleStanding& ShownStanding() const { return HasRewardFromPreviousEvent() ? _previous : _current; }
  int Progress() const { return ShownStanding().Progress; }
  int IndividualProgress() const { return ShownStanding().IndividualProgress; }
  int TeamRank() const { return ShownStanding().TeamRank; }
  int PlayerRank() const { return ShownStanding().PlayerRank; }

  const TeamBattleEventLocalData& EventData() const { return _eventData; }
  const std::string& EventID() const { return _eventData.eventID; }
  TeamBattleEventState EventState() const { return _eventState; }
  bool HasRewardFromPreviousEvent() const { return _eventState == TeamBattleEventState::HasRewardFromPrevious; }
  bool HasRewardFromCurrentEvent() const { return _eventState == TeamBattleEventState::HasRewardFromCurrent; }
  bool HasReward() const { return HasRewardFromPreviousEvent() || HasRewardFromCurrentEvent(); }
  int MinTeamUserCount() const { return _minTeamUserCount; }  // below 1 until the backend has told it
  bool GainedProgressLastLevel() const { return _gainedProgressLastLevel; }

  bool CanEarnMaps() const;
  void EarnMaps(int maps);  // kept until the backend has counted them

  static TeamBattleEventState DetermineState(const TeamBattleEventData& answer);
  static void CheckUnlock();

  // Hands over the data, fetched anew if it is older than a minute. It is empty while the event is locked.
  void GetDataFromBackend(bool forceUpdate, const Action<TeamBattleEventLocalData>& onComplete);
  void RequireUpdate() { _dataIsDirtyAndRequiresUpdate = true; }  // the next request fetches
  // Grants and shows the rewards of both ranks. The callback gets false if the backend refused or did not answer.
  void ClaimRewards(const Action<bool>& onComplete);

  // Of the type None where the rank has no reward. Timed rewards carry seconds.
  Game::MenuRewards::EventTypeAmount GetTeamRankRewardTypeAndCount(int rank) const;
  Game::MenuRewards::EventTypeAmount GetUserTeamRewardTypeAndCount(int rank) const;

  void MarkResultAsSeen();         // of a battle that has ended without a reward
  bool CanShowPlayButton() const;  // the player has not been told yet how to join this battle
  bool CanShowAutoPopup() const;
  void ShowAutoPopup();
  void ShowPopup() const;  // the battle, or what the player needs to know before

  KnotwellEventType EventType() const override { return KnotwellEventType::TeamBattleEvent; }
  int UnlockLevel() const override;
  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::TeamBattleEvent; }
  float GetEventPriority() override { return GetBaseEventPriority() * (HasReward() ? 0.5f : 1.0f); }
  bool CanShowInMainMenu(EventButtonShowType type) override;
  bool CanPlayEarnAnimationAfterLevelFinished() override;
  bool WillMakeActionAfterMenuRewards() override;
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override { ShowAutoPopup(); }

  void OnCreated() override;

 protected:
  float QueryToBackendIntervalSeconds() const override { return 65; }
  void OnLoadingCompleted() override;
  void OnLevelFinished(bool isSuccess) override;
  void GameIsClosedOrCrashedOnGameplay() override {}
  void FetchDataFromBackend() override { GetDataFromBackend(true, {}); }
  void SendScoreToBackend(int amount, const Action<bool>& onComplete) override;
  void FetchScore(const Action<>& onComplete) override;

 private:
  bool HasEndToShow() const;  // the battle has ended without a reward, and the player has not seen the result
  void SetEventState(TeamBattleEventState state);
  void OnTeamLeftOrKicked();

  void Fetch(const Action<TeamBattleEventLocalData>& onComplete);
  void Apply(const TeamBattleEventData& answer, int fetchMark);
  void ApplyFailure(const TeamBattleEventData& answer);
  void UpdateStandings();
  Engine::Task<> EventTimer(int seconds);

  static int TeamRankOf(const TeamBattleStanding& standing, const TeamBattleEventUtils::Teams& teams);
  std::vector<RewardClaim> Claims(bool isPrevious) const;  // for the team's rank and for the player's
  ClaimAnswer IsPaid(const std::string& battleId) const;   // as the last answer shows it
  void SettleClaimsOf(const std::string& battleId);
  void OnClaimed(const std::string& battleId);

  void SendFinishEvent() const;
  void SendSocialEvent(TeamBattleSocialEvent event) const;

  TeamBattleEventLocalData _eventData;
  TeamBattleEventState _eventState = TeamBattleEventState::Unavailable;
  TeamBattleStanding _current, _previous;
  int _minTeamUserCount = -1;
  DateTime _lastFetchTime;  // local time
  Engine::Routine _eventTimer;
  int _changes = 0;  // made since the start; an answer from before the last one is out of date
  bool _dataIsDirtyAndRequiresUpdate = false, _gainedProgressLastLevel = false;
  bool _hasShownAutoJoinPopupForThisSession = false, _hasShownAutoSuccessPopupForThisSession = false,
       _hasShownAutoFailPopupForThisSession = false;

  BOOST_DESCRIBE_CLASS(TeamBattleEventManager, (Component),
                       (eventTitle, mapsLostLocalizedString, mapsStayLocalizedString, rewardsWaitLocalizedString), (),
                       ())
};
