/*
 * Registers the settings and the saved data of the chain, adds a debug choice of layout, and
 * derives the player's position from the collected flags rather than storing it.
 */
#include "store/offers/chain/ChainRewardsEventData.h"

#include <algorithm>

#include "engine/device/DebugOption.h"
#include "foundation/signals/OfferSignals.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

namespace {

const RemoteConfigDefinitionClass<ChainRewardsEventRemoteSettings> chainSettings;
const SaveDefinitionClass<ChainRewardsEventSaveData> chainSave(SaveFieldType::Synced);

const auto chainLayoutOption = Engine::DebugOption::Choice(
    "Offers", "chain-layout", {"backend", "vertical", "linked"},
    [] {
      // Choice 0 is the backend's layout, so Vertical, which is 0 in the enum, is 1 here and
      // Linked is 2.
      return ChainRewardsEventRemoteSettings::UseTempForcedEventType
                 ? 1 + static_cast<int>(ChainRewardsEventRemoteSettings::tempForcedEventType)
                 : 0;
    },
    [](int choice) {
      ChainRewardsEventRemoteSettings::UseTempForcedEventType = choice > 0;
      if (choice > 0)
        ChainRewardsEventRemoteSettings::tempForcedEventType = static_cast<ChainRewardEventType>(choice - 1);
      Signals::Get<RequestResetChainRewardEventData>().Dispatch();
    });

}  // namespace

int ChainRewardsEventData::GetCurrentStepIndex() const {
  // The count equals the index only because steps are collected in order: with 2 of 3 collected it
  // is 2, the third step; with all 3 it is 3, for which GetStepData gives null.
  return static_cast<int>(std::ranges::count_if(chainRewardsEventStepDatas, &ChainRewardsEventStepData::isCollected));
}

bool ChainRewardsEventData::AreAllStepsCollected() const {
  // all_of is true for an empty list, and a chain without steps must not count as finished.
  return !chainRewardsEventStepDatas.empty() &&
         std::ranges::all_of(chainRewardsEventStepDatas, &ChainRewardsEventStepData::isCollected);
}

const ChainRewardsEventStepData* ChainRewardsEventData::GetStepData(int index) const {
  // A negative index becomes a huge unsigned one, so the single comparison catches it too.
  const auto i = static_cast<std::size_t>(index);
  return i < chainRewardsEventStepDatas.size() ? &chainRewardsEventStepDatas[i] : nullptr;
}
