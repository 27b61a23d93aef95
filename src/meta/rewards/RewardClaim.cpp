#include "meta/rewards/RewardClaim.h"

#include "engine/data/EnumWords.h"
#include "engine/text/DateForms.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/StaticOwner.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/TimeManager.h"
#include "ui/manager/UIInputBlockController.h"

namespace {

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
  claim.send({StaticOwner(), [claim, block](bool isAccepted) {
                block->Set(false);
                Engine::Guarded([&] { claim.onAnswered(isAccepted); });
                if (isAccepted) GrantClaimedReward(claim);
              }});
}
