#include "meta/rewards/RewardClaim.h"

#include "app/game/GameManager.h"
#include "engine/data/EnumWords.h"
#include "engine/data/Record.h"
#include "engine/text/DateForms.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/EconomyWords.h"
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
                                             .request = request});
  SaveManager::SaveClass<RewardClaimSaveData>();
  return isRepeated;
}

void ShowClaimedReward(const RewardClaim& claim, const MenuRewardsDatas& datas) {
  const auto popup = std::make_shared<PopupRewardEarnData>(MenuRewardsType::PopupRewardEarn, 1, datas, claim.popup);
  Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch({popup}, claim.onShown);
}

void LogClaimedReward(const RewardClaim& claim) {
  if (claim.logSource.empty()) return;
  std::string lines;
  for (const auto& [type, amount] : claim.rewards)
    lines += Format("{}/{}/{}/{}\n", Engine::EnumName(type), claim.logSource, amount,
                    Engine::WriteDate(TimeManager::GetUtcTime(), "MM/dd/yyyy HH:mm:ss"));
  MarketingSDK::BackendServiceManager().RequestAppendToBackendLogFile(lines);
}

}  // namespace

void GrantClaimedReward(const RewardClaim& claim) {
  using namespace Game::Common::Utils;
  ForgetSentClaim(claim.id);
  const MenuRewardsDatas datas = GetMenuRewardsDatas(claim.rewards, true);
  LogClaimedReward(claim);
  if (datas.empty()) return claim.onShown();
  SaveRewards(datas, true, claim.diffInfo, false);
  if (claim.showDelay <= 0) return ShowClaimedReward(claim, datas);
  const auto block = std::make_shared<InputBlock>(claim.requester);
  block->Set(true);
  DelayedCall(claim.showDelay, {StaticOwner(), [claim, datas, block] {
                                  block->Set(false);
                                  ShowClaimedReward(claim, datas);
                                }});
}

void ClaimReward(const RewardClaim& claim) {
  // The answer owns the block, which so ends with the request, whatever happens to it.
  const auto block = std::make_shared<InputBlock>(claim.requester);
  block->Set(true);
  const bool isRepeated = SaveSentClaim(claim, block);
  claim.send({StaticOwner(), [claim, block, isRepeated](ClaimAnswer answer) {
                block->Set(false);
                // A claim that is sent again is refused because the first one was paid.
                const bool isPaid = answer && (*answer || isRepeated);
                if (answer && !isPaid) ForgetSentClaim(claim.id);
                Engine::Guarded([&] { claim.onAnswered(isPaid); });
                if (isPaid) GrantClaimedReward(claim);
              }});
}

void SettleClaim(const std::string& id, bool isWaiting) {
  const RewardClaim* claim = FindSentClaim(id);
  if (!claim || !claim->request.expired()) return;
  if (isWaiting)
    ForgetSentClaim(id);
  else if (GameManager::CurrentGameState == GameState::Menu)
    GrantClaimedReward(RewardClaim(*claim));
}

void RepeatClaim(const std::string& id, const Action<Action<ClaimAnswer>>& send) {
  const RewardClaim* sent = FindSentClaim(id);
  if (!sent || !sent->request.expired() || GameManager::CurrentGameState != GameState::Menu) return;
  RewardClaim claim = *sent;
  claim.send = send;
  ClaimReward(claim);
}
