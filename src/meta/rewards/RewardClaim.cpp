#include "meta/rewards/RewardClaim.h"

#include <algorithm>

#include "engine/data/EnumWords.h"
#include "engine/data/Record.h"
#include "engine/text/DateForms.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/StaticOwner.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "ui/manager/UIInputBlockController.h"

BOOST_DESCRIBE_STRUCT(DiffInfo, (), (diffReason, diffReasonAction, reasonId, reasonStep))
namespace UI::MenuRewards::RewardControllers {
BOOST_DESCRIBE_STRUCT(PopupShowProperties, (), (AcquireType, Title, Description, AnimateTitle, ShouldSkewText))
}

namespace {

struct RewardClaimSaveData {
  static inline std::vector<RewardClaim> SentClaims;
  BOOST_DESCRIBE_CLASS(RewardClaimSaveData, (), (SentClaims), (), ())
};
// Together with what the player owns, so that both are written in one transaction.
const SaveDefinitionClass<RewardClaimSaveData> rewardClaimSave(SaveFieldType::Synced);

// Whether a backend can have meant these rewards. A damaged answer must not pay a fortune, or nothing.
bool AreSound(const std::vector<EventTypeAmount>& rewards) {
  constexpr int highestAmount = 1'000'000;
  constexpr std::size_t mostRewards = 20;
  return rewards.size() <= mostRewards && std::ranges::all_of(rewards, [](const EventTypeAmount& reward) {
           return reward.Amount > 0 && reward.Amount <= highestAmount;
         });
}

RewardClaim* FindSentClaim(const std::string& id) {
  for (RewardClaim& claim : RewardClaimSaveData::SentClaims)
    if (claim.id == id) return &claim;
  return nullptr;
}

// Returns whether there was such a claim.
bool ForgetSentClaim(const std::string& id) {
  if (std::erase_if(RewardClaimSaveData::SentClaims, [&](const RewardClaim& claim) { return claim.id == id; }) == 0)
    return false;
  SaveManager::SaveClassAtFrameEnd<RewardClaimSaveData>();
  return true;
}

// Without the callbacks, whose owners may be gone when the claim is settled. Returns whether it was sent before.
bool SaveSentClaim(const RewardClaim& claim, const std::shared_ptr<InputBlock>& request) {
  if (claim.id.empty()) return false;
  const bool isRepeated = ForgetSentClaim(claim.id);
  RewardClaimSaveData::SentClaims.push_back({.id = claim.id,
                                             .requester = claim.requester,
                                             .rewards = claim.rewards,
                                             .diffInfo = claim.diffInfo,
                                             .popup = claim.popup,
                                             .logSource = claim.logSource,
                                             .logsBackendNames = claim.logsBackendNames,
                                             .request = request});
  SaveManager::SaveClass<RewardClaimSaveData>();
  return isRepeated;
}

void LogClaimedReward(const RewardClaim& claim) {
  if (claim.logSource.empty()) return;
  std::string lines;
  for (const auto& [type, amount] : claim.rewards)
    lines += Format("{}/{}/{}/{}\n",
                    claim.logsBackendNames ? Game::Common::Utils::BackendRewardName(type) : Engine::EnumName(type),
                    claim.logSource, amount, Engine::WriteDate(TimeManager::GetUtcTime(), "MM/dd/yyyy HH:mm:ss"));
  MarketingSDK::BackendServiceManager().RequestAppendToBackendLogFile(lines);
}

// Rewards with the same reason are summed.
MenuRewardsDatas SaveClaimedRewards(const std::vector<RewardClaim>& claims) {
  using namespace Game::Common::Utils;
  MenuRewardsDatas datas;
  std::vector<DiffInfo> reasons;
  for (auto claim = claims.begin(); claim != claims.end();) {
    const DiffInfo& reason = claim->diffInfo;
    std::vector<EventTypeAmount> rewards;
    for (; claim != claims.end() && claim->diffInfo == reason; ++claim)
      rewards.insert(rewards.end(), claim->rewards.begin(), claim->rewards.end());
    for (const auto& data : GetMenuRewardsDatas(rewards, true)) {
      datas.push_back(data);
      reasons.push_back(reason);
    }
  }
  if (!datas.empty()) SaveRewards(datas, true, reasons, false);
  return datas;
}

void GrantClaimedRewards(const std::vector<RewardClaim>& claims) {
  if (claims.empty()) return;
  for (const RewardClaim& claim : claims) {
    ForgetSentClaim(claim.id);
    LogClaimedReward(claim);
  }
  const RewardClaim& last = claims.back();
  const MenuRewardsDatas datas = SaveClaimedRewards(claims);
  if (datas.empty()) return last.onShown();
  const auto show = [datas, popup = last.popup, onShown = last.onShown] {
    Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(
        {std::make_shared<PopupRewardEarnData>(MenuRewardsType::PopupRewardEarn, 1, datas, popup)}, onShown);
  };
  if (last.showDelay <= 0) return show();
  Game::Common::Utils::DelayedCall(last.showDelay, {StaticOwner(), [show, block = InputBlock::Begin(last.requester)] {
                                                      block->Set(false);
                                                      show();
                                                    }});
}

}  // namespace

void ClaimReward(const RewardClaim& claim) { ClaimRewards({claim}, claim.onAnswered); }

void ClaimRewards(const std::vector<RewardClaim>& claims, const Action<bool>& onAnswered) {
  // The answers own the block, which so ends with the requests, whatever happens to them.
  struct Batch {
    std::size_t Waiting;
    std::shared_ptr<InputBlock> Block;
    std::vector<RewardClaim> Paid = {};
  };
  if (claims.empty()) return onAnswered(false);
  const auto batch = std::make_shared<Batch>(claims.size(), InputBlock::Begin(claims.back().requester));
  for (const RewardClaim& claim : claims) {
    const bool isRepeated = SaveSentClaim(claim, batch->Block);
    RewardClaim sent = claim;
    sent.send = {};                        // which may own the answer
    sent.onShown = claims.back().onShown;  // the last one may be refused, or answered before the others
    claim.send({StaticOwner(), [batch, claim = std::move(sent), isRepeated, onAnswered](ClaimAnswer answer) {
                  // A claim that is sent again is refused because the first one was paid.
                  const bool isPaid = answer && (*answer || isRepeated);
                  if (answer && !isPaid) ForgetSentClaim(claim.id);
                  if (isPaid) {
                    batch->Paid.push_back(claim);
                    if (const RewardClaim* saved = FindSentClaim(claim.id)) batch->Paid.back().rewards = saved->rewards;
                  }
                  if (--batch->Waiting > 0) return;
                  batch->Block->Set(false);
                  Engine::Guarded([&] { onAnswered(!batch->Paid.empty()); });
                  GrantClaimedRewards(batch->Paid);
                }});
  }
}

void CorrectClaim(const std::string& id, const std::vector<EventTypeAmount>& rewards) {
  if (!AreSound(rewards)) return;
  for (RewardClaim& claim : RewardClaimSaveData::SentClaims)
    if (claim.id == id) claim.rewards = rewards;
}

bool SettleClaims(const std::string& prefix, const std::vector<std::string>& paid) {
  std::vector<RewardClaim> owed;
  for (const RewardClaim& claim : std::vector(RewardClaimSaveData::SentClaims)) {
    if (!claim.id.starts_with(prefix) || !claim.request.expired()) continue;
    if (std::ranges::find(paid, claim.id) == paid.end())
      ForgetSentClaim(claim.id);
    else if (GameStatus::CurrentGameState == GameState::Menu)
      owed.push_back(claim);
  }
  GrantClaimedRewards(owed);
  return !owed.empty();
}

void RepeatClaim(const std::string& id, const Action<Action<ClaimAnswer>>& send) {
  const RewardClaim* sent = FindSentClaim(id);
  if (!sent || !sent->request.expired() || GameStatus::CurrentGameState != GameState::Menu) return;
  RewardClaim claim = *sent;
  claim.send = send;
  ClaimReward(claim);
}
