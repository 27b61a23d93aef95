#pragma once
#include "events/framework/ATeamEventManager.h"
#include "events/team_battle/TeamBattleEventRemoteConfigs.h"
#include "events/team_battle/TeamBattleEventSaveData.h"
#include "events/team_battle/TeamBattleEventUtils.h"
#include "events/team_battle/TeamBattleSocialEvent.h"
#include "meta/rewards/RewardClaim.h"

// The names that ATeamEventManager needs for the battle between teams.
struct MapBattle {
  using State = TeamBattleEventState;
  using SaveData = TeamBattleEventSaveData;
  using StateUpdated = TeamBattleEventStateUpdated;
  using Timer = TeamBattleEventTimer;

  using Settings = TeamBattleEventRemoteConfigs;
  static bool IsActive() { return Settings::TeamBattleEventIsActive; }
  static int UnlockLevel() { return Settings::TeamBattleUnlockLevel; }
  static constexpr int LevelsAheadAfterWin = 1;  // A win unlocks the battle one level before that.
  static FloatingRewardSource::DifficultyGains PointsByDifficulty() {
    return {Settings::NLevelTeamBattleGain, Settings::HLevelTeamBattleGain, Settings::VHLevelTeamBattleGain};
  }
  static std::string& ScoreEventId() { return SaveData::ScoreEventId; }  // to which the unsent points belong
};

// Runs the battle between teams. Each level that the player wins while it lasts adds maps to the player and the team.
// The teams of a group are ranked by their maps, and so are the members of a team; both ranks bring a reward, which can
// still be claimed while the next battle runs.
class TeamBattleEventManager : public ATeamEventManager<TeamBattleEventManager, MapBattle> {
 public:
  // That of the previous battle while its reward waits.
  const TeamBattleStanding& ShownStanding() const { return HasRewardFromPreviousEvent() ? _previous : _current; }
  int Progress() const { return ShownStanding().Progress; }
  int IndividualProgress() const override { return ShownStanding().IndividualProgress; }
  int TeamRank() const { return ShownStanding().TeamRank; }
  int PlayerRank() const { return ShownStanding().PlayerRank; }

  const TeamBattleEventLocalData& EventData() const { return _eventData; }
  const std::string& EventID() const { return _eventData.eventID; }
  int MinTeamUserCount() const { return _minTeamUserCount; }  // below 1 until the backend has told it

  bool CanEarnMaps() const;
  void EarnMaps(int maps) { EarnPoints(maps); }

  static TeamBattleEventState DetermineState(const TeamBattleEventData& answer);

  // Hands over the data, fetched anew if it is older than a minute. It is empty while the event is locked.
  void GetDataFromBackend(bool forceUpdate, const Action<TeamBattleEventLocalData>& onComplete);
  void RequireUpdate() { _dataIsDirtyAndRequiresUpdate = true; }  // the next request fetches
  // Grants and shows the rewards of both ranks. The callback gets false if the backend refused or did not answer.
  void ClaimRewards(const Action<bool>& onComplete);
  void AskForRewards(const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer);
  void FindOutAboutRewards(const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer);

  // Of the type None where the rank has no reward. Timed rewards carry seconds.
  Game::MenuRewards::EventTypeAmount GetTeamRankRewardTypeAndCount(int rank) const;
  Game::MenuRewards::EventTypeAmount GetUserTeamRewardTypeAndCount(int rank) const;

  void MarkResultAsSeen();         // of a battle that has ended without a reward
  bool CanShowPlayButton() const;  // the player has not been told yet how to join this battle
  bool CanShowAutoPopup() const override;
  void ShowAutoPopup();
  void ShowPopup() const;  // the battle, or what the player needs to know before

  KnotwellEventType EventType() const override { return KnotwellEventType::TeamBattleEvent; }
  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::TeamBattleEvent; }
  bool CanShowInMainMenu(EventButtonShowType type) override;
  bool CanPlayEarnAnimationAfterLevelFinished() override;
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override { ShowAutoPopup(); }

  void OnCreated() override;

 protected:
  float QueryToBackendIntervalSeconds() const override { return 65; }
  bool CanEarnPoints() const override { return CanEarnMaps(); }
  void ForgetEvent() override;
  void FetchDataFromBackend() override { GetDataFromBackend(true, {}); }
  void SendScoreToBackend(int amount, const Action<bool>& onComplete) override;
  void FetchScore(const Action<std::optional<int>>& onFetched) override;

 private:
  bool HasEndToShow() const;  // the battle has ended without a reward, and the player has not seen the result

  void Fetch(const Action<bool>& onComplete);  // which gets whether there was a good answer
  void Apply(const TeamBattleEventData& answer);
  void ApplyFailure(const TeamBattleEventData& answer);
  void UpdateStandings();

  static int TeamRankOf(const TeamBattleStanding& standing, const TeamBattleEventUtils::Teams& teams);
  std::vector<RewardClaim::Grant> RewardsOf(bool isPrevious) const;  // for the team's rank and for the player's
  TeamBattleSocialEvent ClaimEvent(bool isPrevious) const;

  void SendFinishEvent() const;
  void SendSocialEvent(TeamBattleSocialEvent event) const;

  TeamBattleEventLocalData _eventData;
  TeamBattleStanding _current, _previous;
  int _minTeamUserCount = -1;
  DateTime _lastFetchTime;  // local time
  bool _dataIsDirtyAndRequiresUpdate = false;
  bool _hasShownAutoJoinPopupForThisSession = false, _hasShownAutoSuccessPopupForThisSession = false,
       _hasShownAutoFailPopupForThisSession = false;

  using Base = ATeamEventManager;
  BOOST_DESCRIBE_CLASS(TeamBattleEventManager, (Base), (), (), ())
};
