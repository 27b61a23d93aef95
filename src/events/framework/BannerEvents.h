#pragma once
#include <map>
#include <string>
#include <vector>

#include "events/framework/EventTypes.h"

BOOST_DEFINE_ENUM_CLASS(BannerLeaderboardPanelType, None, RushEvent, BadgeRaceEvent, FacebookFriends, WinStreakEvent,
                        LevelRaceEvent)

// One row of the leaderboard on the level start banner.
struct BannerLeaderboardPlayerData {
  std::string playerName;
  int playerScore = 0, playerRank = 0;
  bool isPlayer = false;  // the player's own row
  std::string teamLogo, fbId;
  int playerEndlessLeagueScore = 0;
};

// An event that can be joined from the level start banner.
class IBannerJoinEvent {
 public:
  virtual ~IBannerJoinEvent() = default;
  virtual bool ShouldCloseLevelStartPopupAfterJoinClickAtBannerJoin() = 0;
  virtual bool CanShowInBannerJoinEventPanel() = 0;
  virtual void OnJoinButtonClicked(const Action<>& onComplete) = 0;
};

// An event, or the list of friends, whose leaderboard the level start banner can show.
class IBannerLeaderboardEvent {
 public:
  virtual ~IBannerLeaderboardEvent() = default;
  // Streak voyage and level race: joined. Rush: running. Badge race: joined and among the best ten. Friends: the saved
  // list exists.
  virtual bool CanShowInBannerLeaderboardPanel() = 0;
  virtual void OnBannerClicked() = 0;
  virtual BannerLeaderboardPanelType GetBannerLeaderboardPanelType() = 0;
  virtual std::vector<BannerLeaderboardPlayerData> GetPlayerDatas() = 0;  // best first
  virtual std::string GetTitle() = 0;
};

// The events that the level start banner knows. A manager registers when it is created; the entry ends with it.
class BannerEvents {
 public:
  static void RegisterJoinEvent(KnotwellEventType type, IBannerJoinEvent& event) { _joinEvents[type] = event; }
  static void RegisterLeaderboard(IBannerLeaderboardEvent& event) {
    _leaderboards[event.GetBannerLeaderboardPanelType()] = event;
  }

  // None when no such event is registered.
  static IBannerJoinEvent* FindJoinEvent(KnotwellEventType type) { return _joinEvents[type].Get(); }
  static IBannerLeaderboardEvent* FindLeaderboard(BannerLeaderboardPanelType type) { return _leaderboards[type].Get(); }

 private:
  static inline std::map<KnotwellEventType, Ref<IBannerJoinEvent>> _joinEvents;
  static inline std::map<BannerLeaderboardPanelType, Ref<IBannerLeaderboardEvent>> _leaderboards;
};
