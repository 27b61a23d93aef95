/*
 * Simulates a store whose requests are checked at once and answered later through events. Buy
 * reserves the product in _buying; the sale then goes straight to Sell or waits in _asked for
 * Answer. Sell writes the purchase to disk as unconfirmed before it raises Bought, and Confirm
 * takes it off that list. Until Initialize has been answered, purchases and fetches fail.
 */
#include "engine/device/ProductStore.h"

#include <algorithm>

#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "engine/device/Calls.h"
#include "engine/device/KeptRecord.h"

namespace Engine {

namespace {
constexpr const char* PurchasesFile = "purchases.json";

bool Has(const std::vector<Purchase>& purchases, const std::string& id) {
  return std::any_of(purchases.begin(), purchases.end(), [&](const Purchase& one) { return one.productId == id; });
}
}  // namespace

ProductStore::ProductStore(Loop& loop) : Service(loop), _kept(ReadKept<Kept>(PurchasesFile)) {}

void ProductStore::Add(std::vector<StoreProduct> products) {
  for (StoreProduct& product : products) {
    // A product with a known id is replaced, so ids stay unique and a known one does not
    // disappear.
    std::erase_if(_products, [&](const StoreProduct& other) { return other.id == product.id; });
    _products.push_back(std::move(product));
  }
}

void ProductStore::Initialize(std::vector<StoreProduct> products) {
  Calls::Note("InitializeStore", products.size());
  AnswerAfter(answerFrames, [this, products = std::move(products)] {
    Add(products);
    // A repeated call still adds its products but raises no events.
    if (std::exchange(_isInitialized, true)) return;
    Initialized.Raise();
    // Loops over a copy, because a handler that calls Confirm removes entries from the kept list.
    for (const Purchase& purchase : std::vector(_kept.unconfirmed)) Bought.Raise(purchase);
  });
}

void ProductStore::Fetch(std::vector<StoreProduct> more) {
  // The checks below take precedence over refusesToFetch. An empty list counts as already fetched,
  // because all_of is true for it.
  std::optional<FetchFailure> failure = refusesToFetch;
  if (!_isInitialized)
    failure = FetchFailure::StoreNotInitialized;
  else if (_isFetching)
    failure = FetchFailure::FetchingInProgress;
  else if (std::all_of(more.begin(), more.end(), [this](const StoreProduct& one) { return Find(one.id) != nullptr; }))
    failure = FetchFailure::ProductsAlreadyFetched;
  if (!failure) _isFetching = true;
  AnswerAfter(answerFrames, [this, failure, more = std::move(more)] {
    if (failure) return FetchFailed.Raise(*failure);
    _isFetching = false;
    Add(more);
    Fetched.Raise();
  });
}

// The pointer leads into _products, so it must not be kept while products are added.
const StoreProduct* ProductStore::Find(std::string_view id) const {
  const auto at =
      std::find_if(_products.begin(), _products.end(), [id](const StoreProduct& one) { return one.id == id; });
  return at != _products.end() ? &*at : nullptr;
}

std::optional<PurchaseFailure> ProductStore::WhyNot(const std::string& id) const {
  if (!_isInitialized) return PurchaseFailure::PurchasingUnavailable;
  if (!Find(id)) return PurchaseFailure::ProductUnavailable;
  if (Has(_kept.unconfirmed, id) || std::find(_buying.begin(), _buying.end(), id) != _buying.end())
    return PurchaseFailure::ExistingPurchasePending;
  // Consumables are not entered in owned, so they can be bought again once confirmed.
  if (Has(_kept.owned, id)) return PurchaseFailure::DuplicateTransaction;
  return refuses;
}

void ProductStore::Buy(const std::string& id) {
  Calls::Note("Buy", id);
  const std::optional<PurchaseFailure> failure = WhyNot(id);
  // Reserved before the answer, so a second Buy in the meantime fails with
  // ExistingPurchasePending.
  if (!failure) _buying.push_back(id);
  AnswerAfter(answerFrames, [this, id, failure] {
    if (failure) return Failed.Raise(id, *failure);
    asksPlayer ? _asked.push_back(id) : Sell(id);
  });
}

void ProductStore::Answer(bool isAccepted) {
  if (_asked.empty()) return;
  const std::string id = _asked.front();
  _asked.erase(_asked.begin());
  if (isAccepted) return Sell(id);
  std::erase(_buying, id);
  Failed.Raise(id, PurchaseFailure::UserCancelled);
}

void ProductStore::Sell(const std::string& id) {
  std::erase(_buying, id);
  // The game remembers the receipts it has handled, so a number would repeat one after the loss of this store's file.
  const Purchase purchase{id, "local-" + ToHex(RandomBytes(16))};
  // Changes a copy, so that a failed write leaves the record in memory as it was.
  Kept next = _kept;
  next.unconfirmed.push_back(purchase);
  // Find does not return null here: WhyNot required the product, and Add replaces products without
  // dropping an id.
  if (Find(id)->kind != ProductKind::Consumable) next.owned.push_back(purchase);
  // The purchase is saved before the game hears of it, so it is never lost. One that cannot be saved is not made.
  if (!WriteKept(PurchasesFile, next)) return Failed.Raise(id, PurchaseFailure::Unknown);
  _kept = std::move(next);
  Bought.Raise(purchase);
}

void ProductStore::Confirm(const Purchase& purchase) {
  Calls::Note("Confirm", purchase.productId);
  // The receipt decides, not the product. Confirming the same one twice erases nothing and does
  // not write the file.
  if (std::erase_if(_kept.unconfirmed, [&](const Purchase& one) { return one.receipt == purchase.receipt; }))
    WriteKept(PurchasesFile, _kept);
}

void ProductStore::Restore() {
  Calls::Note("Restore");
  AnswerAfter(answerFrames, [this] {
    // Before initialization no purchases come, and Restored reports false.
    if (_isInitialized)
      for (Purchase purchase : std::vector(_kept.owned)) {
        purchase.isRestored = true;
        Bought.Raise(purchase);
      }
    Restored.Raise(_isInitialized);
  });
}

}  // namespace Engine
