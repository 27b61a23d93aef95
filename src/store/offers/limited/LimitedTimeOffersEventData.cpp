/*
 * Registers the offer's remote settings and its synced save data, and adds a debug option that
 * chooses among the offers. The reward list is converted from the stored items at each call, so it
 * follows them without a cache.
 */
#include "store/offers/limited/LimitedTimeOffersEventData.h"

#include "engine/device/DebugOption.h"
#include "foundation/signals/StoreSignals.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "store/purchases/StoreUtils.h"

namespace {

const RemoteConfigDefinitionClass<LimitedTimeOffersEventRemoteSettings> limitedOfferSettings;
const SaveDefinitionClass<LimitedTimeOffersEventSaveData> limitedOfferSave(SaveFieldType::Synced);

const auto limitedOfferIndexOption = Engine::DebugOption::Number(
    "Offers", "limited-offer-index", -1, 99, [] { return LimitedTimeOffersEventRemoteSettings::UseTempIndex; },
    [](int index) {
      LimitedTimeOffersEventRemoteSettings::UseTempIndex = index;
      // The index is read only when an offer is picked, so an update is requested to cause a new
      // pick.
      Signals::Get<RequestSendIAPInfoUpdateForOffers>().Dispatch();
    });

}  // namespace

std::vector<EventTypeAmount> LimitedTimeOffersEventData::GetRewards() const {
  return StoreUtils::GetEvenTypeAmountsFromIAPItemRewards(iapItemRewards);
}
