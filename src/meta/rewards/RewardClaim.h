#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "meta/rewards/RewardGrants.h"

class InputBlock;

// Whether the backend has paid a reward or refused to. Empty if the answer was lost, so that nobody knows.
using ClaimAnswer = std::optional<bool>;
// What the fetch after a lost answer tells. A reward that still waits was not refused.
inline ClaimAnswer PaidOrUnknown(bool isPaid) { return isPaid ? ClaimAnswer(true) : std::nullopt; }

// Collects a reward that the backend holds for the player: sends the claim while input is blocked, and once the backend
// has accepted it, grants the rewards, shows them in the reward popup and notes them in the backend log.
//
//   ClaimReward({.id = "badge_race",
//                .requester = "BadgeRaceEventCollectButton",
//                .rewards = GetRewardsForRank(rank),
//                .diffInfo = {DiffReason::badge_event, DiffReasonAction::badge_event_earn},
//                .popup = {.AcquireType = GetEventMenuRewardType(rank), .Title = rewardsLocalizedString.Text()},
//                .logSource = "badge_race",
//                .send = {manager, &BadgeRaceEventManager::GetReward},
//                .onAnswered = {this, [this](bool) { UI_Close(); }}});
//
// The rewards are looked up before the claim is sent, because a fetch may replace the event's data before the answer
// arrives. They are granted even when the screen that asked for them is gone by then.
//
// The game can be closed, or the answer lost, after the backend has paid. So a claim with an id is saved until it is
// granted or refused. SettleClaims or RepeatClaim then finishes it.
struct RewardClaim {
  std::string id = {};                   // names the reward; no other one may wait under the same id
  std::string requester;                 // names the input block
  std::vector<EventTypeAmount> rewards;  // timed rewards carry seconds
  DiffInfo diffInfo;
  PopupShowProperties popup;
  std::string logSource = {};              // the source in the backend log; empty: no line there
  bool logsBackendNames = false;           // of the rewards, in place of those of EventRewardType
  Action<Action<ClaimAnswer>> send;        // must call back once
  Action<bool> onAnswered = {};            // whether it is paid; when input is free again, before anything is granted
  float showDelay = 0;                     // seconds between the grant and the popup; input stays blocked
  Action<> onShown = {};                   // when the player has collected everything
  std::weak_ptr<InputBlock> request = {};  // set while a saved claim waits for its answer

  BOOST_DESCRIBE_CLASS(RewardClaim, (), (id, requester, rewards, diffInfo, popup, logSource, logsBackendNames), (), ())
};
void ClaimReward(const RewardClaim& claim);
// Claims several rewards, which are granted together when the last answer has arrived, and shown in the popup of the
// last one. `onAnswered` takes the place of their own, and gets whether any was paid.
void ClaimRewards(const std::vector<RewardClaim>& claims, const Action<bool>& onAnswered);
// For a backend that tells what it has paid: replaces the rewards of a claim. Call it before the claim is answered.
void CorrectClaim(const std::string& id, const std::vector<EventTypeAmount>& rewards);

// Call it with each answer of the backend that shows which rewards still wait. Of the saved claims whose ids begin with
// `prefix`, those in `paid` were paid, and are granted now; the others are forgotten, so that the player can claim them
// again. Returns whether anything was granted.
bool SettleClaims(const std::string& prefix, const std::vector<std::string>& paid);
inline bool SettleClaim(const std::string& id, bool isWaiting) {
  return SettleClaims(id, isWaiting ? std::vector<std::string>() : std::vector{id});
}
// Sends a saved claim again, if there is one, for a reward whose state the backend does not tell.
void RepeatClaim(const std::string& id, const Action<Action<ClaimAnswer>>& send);
