#pragma once
#include <string>
#include <vector>

#include "meta/rewards/RewardGrants.h"

// Collects a reward that the backend holds for the player: sends the claim while input is blocked, and once the backend
// has accepted it, grants the rewards, shows them in the reward popup and notes them in the backend log.
//
//   ClaimReward({.requester = "BadgeRaceEventCollectButton",
//                .rewards = GetRewardsForRank(rank),
//                .diffInfo = {DiffReason::badge_event, DiffReasonAction::badge_event_earn},
//                .popup = {.AcquireType = GetEventMenuRewardType(rank), .Title = rewardsLocalizedString.Text()},
//                .logSource = "badge_race",
//                .send = {manager, &BadgeRaceEventManager::GetReward},
//                .onAnswered = {this, [this](bool) { UI_Close(); }}});
//
// The rewards are looked up before the claim is sent, because a fetch may replace the event's data before the answer
// arrives. They are granted even when the screen that asked for them is gone by then.
struct RewardClaim {
  std::string requester;                 // names the input block
  std::vector<EventTypeAmount> rewards;  // timed rewards carry seconds
  DiffInfo diffInfo;
  PopupShowProperties popup;
  std::string logSource = {};    // the source in the backend log; empty: no line there
  Action<Action<bool>> send;     // must report once whether the backend accepted the claim
  Action<bool> onAnswered = {};  // when input is free again, before anything is granted
  float showDelay = 0;           // seconds between the grant and the popup; input stays blocked
  Action<> onShown = {};         // when the player has collected everything
};
void ClaimReward(const RewardClaim& claim);

// The second half alone, for a claim of several parts: grants the rewards, shows them and notes them in the log.
void GrantClaimedReward(const RewardClaim& claim);
