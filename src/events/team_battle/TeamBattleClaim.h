#pragma once
#include <string>

#include "engine/base/Event.h"
#include "events/team_battle/TeamBattleEventUtils.h"
#include "meta/rewards/MenuRewardsData.h"

// Collects the rewards of both ranks. It holds everything that the answer needs, which may come when the event's data
// is another one, or when the manager is gone.
struct TeamBattleClaim {
  std::string EventId;         // the current battle, which analytics names
  std::string ClaimedEventId;  // or the previous one
  std::string Title;           // of the reward popup
  TeamBattleStanding Standing;
  bool IsPrevious = false;
  TeamBattleGetRewards Expected;  // by the ranks as the player sees them

  // The callback gets false if the backend refused or did not answer. Otherwise the rewards are granted already.
  void Send(const Engine::Action<bool>& onComplete) const;
  // The backend has paid the rewards, but the answer was lost or the game was closed: grants what was expected.
  void GrantPending() const;

 private:
  MenuRewardsDatas Grant(const TeamBattleGetRewards& answer) const;
  void Show(const MenuRewardsDatas& rewards) const;
  void NoteInLog(const TeamBattleGetRewards& answer) const;
  void SendEvent() const;
};
