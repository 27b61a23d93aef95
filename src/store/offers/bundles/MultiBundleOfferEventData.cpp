/*
 * Registers the remote settings and the saved offers through static objects, adds a debug choice
 * of the offer's type, and answers what has been bought. The manager and the button read the same
 * static fields. IsSoldOut weighs the other checks by the offer's type, and the manager relies on
 * it to stop showing and selling.
 */
#include "store/offers/bundles/MultiBundleOfferEventData.h"

#include <algorithm>

#include "engine/device/DebugOption.h"
#include "foundation/signals/OfferSignals.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

namespace {

const RemoteConfigDefinitionClass<MultiBundleOfferEventRemoteSettings> bundleOfferSettings;
const SaveDefinitionClass<MultiBundleOfferEventSaveData> bundleOfferSave(SaveFieldType::Synced);

const auto bundleOfferTypeOption = Engine::DebugOption::Choice(
    "Offers", "bundle-offer-type", {"backend", "type1", "type2"},
    [] {
      // The choices are the enum shifted by one: 0 is the backend's type, 1 is type1 and 2 is
      // type2, so both lists must keep one order.
      return MultiBundleOfferEventRemoteSettings::MboUseTempForcedEventType
                 ? 1 + static_cast<int>(MultiBundleOfferEventRemoteSettings::MboTempForcedEventType)
                 : 0;
    },
    [](int choice) {
      MultiBundleOfferEventRemoteSettings::MboUseTempForcedEventType = choice > 0;
      if (choice > 0)
        MultiBundleOfferEventRemoteSettings::MboTempForcedEventType =
            static_cast<MultiBundleOfferEventType>(choice - 1);
      // The type is read only while an answer is applied, so the offer has to be fetched anew.
      Signals::Get<RequestMultiBundleOfferEventDataReset>().Dispatch();
    });

}  // namespace

bool MultiBundleOfferEventSingleOfferData::HasUnlimitedHealthInRewards() const {
  return std::ranges::any_of(
      rewards, [](const auto& reward) { return reward.EventRewardType == EventRewardType::UnlimitedHealthBooster; });
}

bool MultiBundleOfferEventData::IsAnySingleOfferBought() const {
  return std::ranges::any_of(multiBundleOfferEventSingleOfferDatas, &MultiBundleOfferEventSingleOfferData::isBought);
}

bool MultiBundleOfferEventData::AreAllSingleOffersBought() const {
  // True for an empty list, so a type2 offer without bundles would count as sold out.
  return std::ranges::all_of(multiBundleOfferEventSingleOfferDatas, &MultiBundleOfferEventSingleOfferData::isBought);
}

bool MultiBundleOfferEventData::IsSoldOut() const {
  return IsBuyAllBought() ||
         (multiBundleOfferEventType == MultiBundleOfferEventType::type1 ? IsAnySingleOfferBought()
                                                                        : AreAllSingleOffersBought());
}
