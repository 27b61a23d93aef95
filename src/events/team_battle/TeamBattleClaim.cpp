/*
 * Claims a battle's rewards in a way that can be resumed after a lost answer or a closed game.
 * Send writes the claimed id and the expected rewards to the save and then asks the backend; Grant
 * clears the id and hands out the rewards, and Show opens the popup. GrantPending takes the same
 * path through Grant and Show with the saved rewards in place of an answer. A filled
 * PendingClaimEventID thus marks a claim whose outcome is still open.
 */
#include "events/team_battle/TeamBattleClaim.h"

#include "engine/text/DateForms.h"
#include "events/team_battle/TeamBattleEventBackendPlatform.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "events/team_battle/TeamBattleSocialEvent.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/StaticOwner.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

using BattleSave = TeamBattleEventSaveData;

namespace {

void ForgetPendingClaim() {
  BattleSave::PendingClaimEventID.clear();
  SaveManager::SaveClassAtFrameEnd<BattleSave>();
}

}  // namespace

void TeamBattleClaim::Send(const Action<bool>& onComplete) const {
  // The exchange stores the new id and returns the old one, so isRepeated is true when an earlier
  // attempt at this same claim was left open.
  const bool isRepeated = std::exchange(BattleSave::PendingClaimEventID, ClaimedEventId) == ClaimedEventId;
  BattleSave::PendingRewards = Expected;
  // Comes before the request: if the game closes while the answer is on its way, the save already
  // tells what was asked for.
  SaveManager::SaveClass<BattleSave>();
  const auto onAnswer = [claim = *this, isRepeated, onComplete](bool isGranted, const TeamBattleGetRewards& answer) {
    if (BattleSave::PendingClaimEventID != claim.ClaimedEventId) return onComplete(true);  // granted meanwhile
    // A first attempt refused with a positive status code is forgotten. A repeated one, or a
    // failure without such a code, keeps the pending id.
    if (!isGranted) {
      // A refusal may also mean that an earlier attempt was paid. The next fetch tells.
      if (answer.statusCode > 0 && !isRepeated) ForgetPendingClaim();
      return onComplete(false);
    }
    const MenuRewardsDatas rewards = claim.Grant(answer);
    Engine::Guarded([&] { onComplete(true); });
    claim.Show(rewards);
  };
  TeamBattleEventBackendPlatform::GetTeamBattleEventGetRewards({StaticOwner(), onAnswer}, IsPrevious);
}

void TeamBattleClaim::GrantPending() const { Show(Grant(BattleSave::PendingRewards)); }

MenuRewardsDatas TeamBattleClaim::Grant(const TeamBattleGetRewards& answer) const {
  using namespace Game::Common::Utils;
  // The pending id is cleared before the rewards are saved, so a second answer to this claim fails
  // the id check in Send and grants nothing.
  BattleSave::_lastShownEventAfterEventID = ClaimedEventId;
  ForgetPendingClaim();

  MenuRewardsDatas rewards = GetMenuRewardsDatas(TeamBattleEventUtils::GetTeamRewardTypeAmounts(answer), true);
  // Runs parallel to rewards: 2 team rewards and 1 personal one give two team_ranking entries,
  // then one personal_ranking. Add to both vectors together.
  std::vector<DiffInfo> reasons(rewards.size(),
                                {DiffReason::team_battle, DiffReasonAction::team_ranking, EventId, Standing.TeamRank});
  for (auto& reward : GetMenuRewardsDatas(TeamBattleEventUtils::GetUserRewardTypeAmounts(answer), true)) {
    rewards.push_back(std::move(reward));
    reasons.push_back({DiffReason::team_battle, DiffReasonAction::personal_ranking, EventId, Standing.PlayerRank});
  }
  SaveRewards(rewards, true, reasons, false);
  NoteInLog(answer);
  SendEvent();
  return rewards;
}

void TeamBattleClaim::Show(const MenuRewardsDatas& rewards) const {
  const Action<> onShown(StaticOwner(), [] {
    if (const auto& manager = TeamBattleEventManager::Instance()) manager->OnAutoUIDismissed();
  });
  // Without rewards no popup opens, so the callback has to run here for the manager to hear of the
  // dismissal.
  if (rewards.empty()) return onShown();
  const PopupShowProperties look{
      .AcquireType = MenuRewardsAcquireType::ChestGold, .Title = Title, .AnimateTitle = true, .ShouldSkewText = true};
  Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(
      {std::make_shared<PopupRewardEarnData>(MenuRewardsType::PopupRewardEarn, 1, rewards, look)}, onShown);
}

void TeamBattleClaim::NoteInLog(const TeamBattleGetRewards& answer) const {
  std::string lines;
  const auto note = [&](const std::vector<TeamBattleEventReward>& rewards, const char* source) {
    for (const TeamBattleEventReward& reward : rewards)
      lines += Format("{}/{}{}/{}/{}\n", reward.reward, source, IsPrevious ? "_prev" : "", reward.count,
                      Engine::WriteDate(TimeManager::GetUtcTime(), "MM/dd/yyyy HH:mm:ss"));
  };
  note(answer.leaderboardRewards, "team_battle_leaderboard");
  note(answer.userRankRewards, "team_battle_user");
  MarketingSDK::BackendServiceManager().RequestAppendToBackendLogFile(lines);
}

void TeamBattleClaim::SendEvent() const {
  TeamBattleSocialEvent event("claim");
  event.detail = EventId;
  event.TeamId = TeamBattleEventUtils::MyTeamId();
  event.TeamRanking = Standing.TeamRank;
  event.PersonalRanking = Standing.PlayerRank;
  event.TeamMapCount = Standing.Progress;
  event.TeamPersonalCount = Standing.IndividualProgress;
  MarketingSDK::Tallymetric().SendEvent(event);
}
