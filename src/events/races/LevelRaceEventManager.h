/*
 * Fits the level race into the race manager that it shares through a template. LevelRace supplies
 * the record types, signals, texts and settings at compile time, while LevelRaceEventManager
 * overrides the steps that are particular to this race, such as ranking and the handling of a
 * finished level. The race itself lives in static save data, so rank and finish score can be asked
 * for without a manager object. One flag, set on joining and after each finished level, carries
 * over to the question whether the earn animation may play.
 */
#pragma once
#include "events/races/ARaceEventManager.h"
#include "events/races/LevelRaceData.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "ui/menu/pager/MainMenuScrollController.h"

// The names that ARaceEventManager needs for the level race.
struct LevelRace {
  using Information = LevelRaceEventInformation;
  using SaveData = LevelRaceSaveData;
  using InfoPopupType = LevelRaceInfoPopupType;

  using JoinRequested = LevelRaceJoinRequested;
  using UserStateChanged = LevelRaceUserStateChanged;
  using UserScoreChanged = LevelRaceUserScoreChanged;
  using DataUpdated = LevelRaceEventDataUpdated;
  using Timer = LevelRaceEventTimer;
  using ShowPopup = RequestShowLevelRaceEventPopup;
  using ShowInfoPopup = RequestShowLevelRaceEventInfoPopup;
  using ShowTutorial = RequestShowLevelRaceEventTutorialPopup;

  static constexpr const char* Field = "levelRaceAction";
  // One mutation serves different actions: the action is required, but the score may be null for
  // those that need none.
  static constexpr const char* Query =
      "mutation levelRaceAction($action: String!, $score: Int) { levelRaceAction(action: $action, score: $score) }";
  static constexpr const char* FetchReason = "levelraceFetchLeaderboard";
  static constexpr const char* JoinReason = "levelraceTryJoin";
  static constexpr const char* SendReason = "sendScoreForLevelRace";
  static constexpr const char* NoGroupError = "Group id is null at Level race start event. Response: ";
  static constexpr const char* GroupSizeError = "Invalid player count at level race event response. ";
  static constexpr const char* ClaimReason = MainMenuScrollBlockReasons::LevelRaceEventCollectButton;
  static constexpr const char* ClaimSource = "level_race";  // in the backend log
  static constexpr const char* PopupScreen = GameScreenNames::LevelRacePopup;
  static constexpr const char* InfoPopupScreen = GameScreenNames::LevelRaceInfoPopup;
  static constexpr const char* MenuClick = ClickButtonNames::LevelRace;
  static constexpr const char* ForeshadowClick = ClickButtonNames::LevelRaceForeshadow;
  static constexpr const char* JoinClick = ClickButtonNames::LevelRaceJoin;
  static constexpr const char* LeaderboardClick = ClickButtonNames::LevelRaceLeaderboard;
  static constexpr DiffReason RewardReason = DiffReason::levelrace_event;
  static constexpr DiffReasonAction RewardAction = DiffReasonAction::levelrace_event_earn;
  static constexpr int EventId = 9997;
  static constexpr GameEventType AnalyticsType = GameEventType::levelrace_event;

  static std::string TeamLogo();  // of the player
  static bool IsActive() { return LevelRaceRemoteSettings::LevelRaceActive; }
  static int UnlockLevel() { return LevelRaceRemoteSettings::LevelRaceActivateLevel; }
  static int AutoPopType() { return EventSystemRemoteConfigs::LevelRaceAutoPopType; }
  // Returns a reference to the saved field, so an assignment through it changes the save data.
  static bool& JoinedBefore() { return SaveData::JoinedAnyRaceEventBefore; }
  // The count starts at -1, so 0 wins already counts as fetched.
  static bool IsFetched(const Information& race) { return race.userWinCount != -1; }
  static int MissionId(const Information&) { return 1; }
  // Passes on the target as it was sent, without the 15 that FinishScore puts in for a missing
  // one.
  static int TotalMissions(const Information& race) { return race.leaderboardRewards.target; }
};

// Runs the level race: the first three of a group who have won enough levels share the rewards.
class LevelRaceEventManager : public ARaceEventManager<LevelRaceEventManager, LevelRace> {
 public:
  // 1 to 3 for the winners; the others follow by score. 0: not in the group.
  static int GetUserRank(const std::string& userId);
  // Reads the saved race, and gives 15 as long as that holds no positive target.
  static int GetFinishScore() { return LevelRaceSaveData::LastEventInfo.leaderboardRewards.FinishScore(); }
  // The map has the keys 1, 2 and 3 even if no rewards have come.
  auto GetRewardTypesAndAmounts() const { return CurrentEventInfo().GetConvertedRewards(); }

  KnotwellEventType EventType() const override { return KnotwellEventType::LevelRaceEvent; }
  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::LevelRace; }
  Game::MenuRewards::MenuRewardsAcquireType GetEventMenuRewardType(int rank) override {
    return EventUtils::ChestOfRank(rank);
  }
  // The flag alone is not enough: it keeps its value when the status changes, so a player who is
  // no longer joined is ruled out here.
  bool CanPlayEarnAnimationAfterLevelFinished() override {
    return UserStatus() == Status::joined && _canPlayEarnAnimationAfterLevelFinished;
  }
  BannerLeaderboardPanelType GetBannerLeaderboardPanelType() override {
    return BannerLeaderboardPanelType::LevelRaceEvent;
  }

 protected:
  float QueryToBackendIntervalSeconds() const override { return 64; }
  // Changes the answer in place, so that winners show the full score even if the backend counted
  // fewer wins.
  void PrepareAnswer(LevelRaceEventInformation& answer) const override;
  // Allows the animation right after joining, before a level has been finished in the race. The
  // next finished level overwrites this.
  void OnRaceJoined() override { _canPlayEarnAnimationAfterLevelFinished = true; }
  void OnRaceLevelFinished(bool isSuccess) override;
  int GetRankAtFinish() const override;
  // Each won level counts as one mission, whatever status is asked for.
  int ClaimedMissions(MissionStatus) const override { return OwnScore(); }
  std::vector<std::string> Winners() const override;

 private:
  // Not saved, so it is false again after a restart. A lost level clears it, and so does a win by
  // somebody who already has the finish score.
  bool _canPlayEarnAnimationAfterLevelFinished = false;
  BOOST_DESCRIBE_CLASS(LevelRaceEventManager, (Component), (bannerLeaderboardTitle), (), ())
};
