#include "store/offers/chain/ChainRewardsEventData.h"

#include <algorithm>

#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

namespace {

const RemoteConfigDefinitionClass<ChainRewardsEventRemoteSettings> chainSettings;
const SaveDefinitionClass<ChainRewardsEventSaveData> chainSave(SaveFieldType::Synced);

}  // namespace

int ChainRewardsEventData::GetCurrentStepIndex() const {
  return static_cast<int>(std::ranges::count_if(chainRewardsEventStepDatas, &ChainRewardsEventStepData::isCollected));
}

bool ChainRewardsEventData::AreAllStepsCollected() const {
  return !chainRewardsEventStepDatas.empty() &&
         std::ranges::all_of(chainRewardsEventStepDatas, &ChainRewardsEventStepData::isCollected);
}

const ChainRewardsEventStepData* ChainRewardsEventData::GetStepData(int index) const {
  const auto i = static_cast<std::size_t>(index);
  return i < chainRewardsEventStepDatas.size() ? &chainRewardsEventStepDatas[i] : nullptr;
}
