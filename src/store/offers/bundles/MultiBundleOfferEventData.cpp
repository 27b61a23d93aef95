#include "store/offers/bundles/MultiBundleOfferEventData.h"

#include <algorithm>

#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

namespace {

const RemoteConfigDefinitionClass<MultiBundleOfferEventRemoteSettings> bundleOfferSettings;
const SaveDefinitionClass<MultiBundleOfferEventSaveData> bundleOfferSave(SaveFieldType::Synced);

}  // namespace

bool MultiBundleOfferEventSingleOfferData::HasUnlimitedHealthInRewards() const {
  return std::ranges::any_of(rewards, [](const auto& reward) {
    return reward.EventRewardType == EventRewardType::UnlimitedHealthBooster;
  });
}

bool MultiBundleOfferEventData::IsAnySingleOfferBought() const {
  return std::ranges::any_of(multiBundleOfferEventSingleOfferDatas, &MultiBundleOfferEventSingleOfferData::isBought);
}

bool MultiBundleOfferEventData::AreAllSingleOffersBought() const {
  return std::ranges::all_of(multiBundleOfferEventSingleOfferDatas, &MultiBundleOfferEventSingleOfferData::isBought);
}

bool MultiBundleOfferEventData::IsSoldOut() const {
  return IsBuyAllBought() || (multiBundleOfferEventType == MultiBundleOfferEventType::type1 ? IsAnySingleOfferBought()
                                                                                            : AreAllSingleOffersBought());
}
