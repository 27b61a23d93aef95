/*
 * Puts a bundled catalogue into the SDK while it has neither a market list nor an offer list, and
 * works out the turns and the stock of the limited offers on the device. PublishIfNeeded loads the
 * asset and passes on what CurrentCatalogue makes of it, with the offers already rotated. Restock
 * works from the SDK's PrepareInfo hook and compares the end of the turn with the saved one. A set
 * _asset marks the bundled catalogue as the one in use, and RefreshLimitedOffers does nothing
 * without it.
 */
#include "store/purchases/LocalCatalogue.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>

#include "engine/assets/Resources.h"
#include "engine/data/Record.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

namespace {

constexpr const char* LimitedPlacement = "limited_offers";

// How often each offer had been sold when the present turn began.
struct LocalOffersSaveData {
  // Starting at 0 makes the first Restock see a new turn, so the counts are recorded then.
  static inline std::int64_t TurnEnd = 0;               // in UTC seconds
  static inline std::map<std::string, int> SoldBefore;  // by product id
  BOOST_DESCRIBE_CLASS(LocalOffersSaveData, (), (TurnEnd, SoldBefore), (), ())
};
const SaveDefinitionClass<LocalOffersSaveData> localOffersSave;

constexpr std::int64_t TurnEndTolerance = 3600;  // an answer takes a while to arrive, and clocks differ

// The SDK counts every purchase ever made, but the stock of an offer is that of one turn.
void Restock(std::vector<Iap::OfferItemInfo>& offers) {
  if (offers.empty() || offers.front().iapData.remainingTime <= 0) return;  // without turns
  const std::int64_t turnEnd = TimeManager::GetUtcNowUnixSeconds() + offers.front().iapData.remainingTime;
  // Within one turn the computed end shifts only by delays and clock differences. Turns must last
  // over an hour to be told apart.
  const bool isNewTurn = std::abs(turnEnd - LocalOffersSaveData::TurnEnd) > TurnEndTolerance;
  if (isNewTurn) LocalOffersSaveData::TurnEnd = turnEnd;
  for (Iap::OfferItemInfo& offer : offers) {
    int& soldBefore = LocalOffersSaveData::SoldBefore[offer.iapData.iapKey.androidKey];
    if (isNewTurn) {
      IAPItemSoldData sold;
      IAPManagerSave::TryGetIAPSaveData(offer.iapData.iapKey.androidKey, sold);
      soldBefore = sold.PurchasedCount;
    }
    // With a stock of 3 and 5 earlier sales this gives 8, so a total of 6 sales leaves 2. A
    // negative count is kept, as adding to it could turn it into a real stock.
    if (offer.iapData.stockCount >= 0) offer.iapData.stockCount += soldBefore;
  }
  if (isNewTurn) SaveManager::SaveClassAtFrameEnd<LocalOffersSaveData>();
}

std::set<std::string> ProductIdsOf(const std::vector<Iap::OfferItemInfo>& offers) {
  std::set<std::string> ids;
  for (const Iap::OfferItemInfo& offer : offers) ids.insert(offer.iapData.iapKey.androidKey);
  return ids;
}

// Moves the offer whose turn it is to the front. All of them end when that turn does.
void RotateOffers(std::vector<Iap::OfferItemInfo>& offers) {
  const std::int64_t turnLength = offers.empty() ? 0 : offers.front().iapData.remainingTime;
  if (turnLength <= 0) return;
  const std::int64_t now = TimeManager::GetUtcNowUnixSeconds();
  // Turns are counted from the Unix epoch, so no start has to be saved. With 3 offers, a turn of
  // 86400 and a time of 200000, 200000 / 86400 is 2, so the third offer comes first and 59200
  // seconds remain.
  std::rotate(offers.begin(), offers.begin() + now / turnLength % std::ssize(offers), offers.end());
  for (Iap::OfferItemInfo& offer : offers)
    offer.iapData.remainingTime = static_cast<int>(turnLength - now % turnLength);
}

}  // namespace

LocalCatalogue::LocalCatalogue(Engine::Loop& loop) : Service(loop) {
  // The hook is set before the calls below can publish a catalogue.
  MarketingSDK::IAP().PrepareInfo = [](Iap::IAPInfo& info) {
    for (Iap::OfferList& list : info.offerList)
      if (list.placement == LimitedPlacement) Restock(list.items);
  };
  RemoteConfigManager& remote = MarketingSDK::RemoteConfig();
  remote.OnIAPInfoUpdated.Add(this, [this] { _asset.reset(); });
  remote.OnRemoteFetched.Add(this, &LocalCatalogue::PublishIfNeeded);
  remote.WhenLoadingCompleted({this, &LocalCatalogue::PublishIfNeeded});  // the fetch may never answer
  if (remote.IsRemoteFetched()) PublishIfNeeded();
}

void LocalCatalogue::PublishIfNeeded() {
  const Iap::IAPInfo& known = MarketingSDK::IAP().IAPInfo();
  // Several triggers lead here, and once either list has entries the later ones stop.
  if (!known.marketList.empty() || !known.offerList.empty()) return;
  _asset = Engine::Resources::Load<LocalCatalogueAsset>("store/Catalogue");
  if (_asset) MarketingSDK::IAP().UpdateInfo(CurrentCatalogue(), "");
}

void LocalCatalogue::RefreshLimitedOffers() {
  if (!_asset) return;
  std::vector<Iap::OfferItemInfo> known;
  MarketingSDK::IAP().TryGetOfferItemsWithPlacement(LimitedPlacement, known, true);
  const Iap::IAPInfo current = CurrentCatalogue();
  // Sets are compared because a new turn changes only the order. Other products mean that another
  // catalogue supplies the offers, which must stay as they are.
  for (const Iap::OfferList& list : current.offerList)
    if (list.placement == LimitedPlacement && ProductIdsOf(list.items) == ProductIdsOf(known))
      MarketingSDK::IAP().UpdateInfo({{}, {list}}, LimitedPlacement);
}

Iap::IAPInfo LocalCatalogue::CurrentCatalogue() const {
  // This must be a copy: RotateOffers overwrites remainingTime, and the next call needs the full
  // turn length from the asset.
  Iap::IAPInfo info = _asset->catalogue;
  for (Iap::OfferList& list : info.offerList) {
    if (list.placement != LimitedPlacement) continue;
    RotateOffers(list.items);
    // Locked offers still take their turns but are inactive. With an unlock level of 20, level 19
    // hides them and level 20 does not.
    if (GlobalSaveData::Level() >= _asset->limitedOffersUnlockLevel) continue;
    for (Iap::OfferItemInfo& offer : list.items) offer.iapData.isActive = false;
  }
  return info;
}
