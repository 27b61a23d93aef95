#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/frame/Loop.h"

namespace Engine {

enum class ProductKind { Consumable, NonConsumable, Subscription };
BOOST_DESCRIBE_ENUM(ProductKind, Consumable, NonConsumable, Subscription)

// What is sold for money. A store elsewhere has texts and prices of its own; the local one takes those of the game.
struct StoreProduct {
  std::string id, title, description;
  double price = 0;
  std::string currency = "USD";
  ProductKind kind = ProductKind::Consumable;
};

enum class PurchaseFailure {
  PurchasingUnavailable,
  ExistingPurchasePending,
  ProductUnavailable,
  SignatureInvalid,
  UserCancelled,
  PaymentDeclined,
  DuplicateTransaction,
  Unknown
};
enum class FetchFailure { StoreNotInitialized, FetchingError, ProductsAlreadyFetched, FetchingInProgress };

struct Purchase {
  std::string productId, receipt;
  bool isRestored = false;
  BOOST_DESCRIBE_CLASS(Purchase, (), (productId, receipt, isRestored), (), ())
};

// The device's local store. It charges no money. A purchase is delivered again at every start until the game has
// confirmed that the player got it.
class ProductStore : public Service {
 public:
  explicit ProductStore(Loop& loop);
  static ProductStore& Current() { return Loop::Of<ProductStore>(); }

  void Initialize(std::vector<StoreProduct> products);
  bool IsInitialized() const { return _isInitialized; }
  Event<> Initialized;

  void Fetch(std::vector<StoreProduct> more);
  Event<> Fetched;
  Event<FetchFailure> FetchFailed;

  const StoreProduct* Find(std::string_view id) const;  // none: the store does not know it
  const std::vector<StoreProduct>& Products() const { return _products; }

  void Buy(const std::string& id);
  Event<Purchase> Bought;
  Event<std::string, PurchaseFailure> Failed;
  void Confirm(const Purchase& purchase);

  // With `asksPlayer` a purchase waits for the player's answer in a dialog. Without it the store sells at once.
  bool asksPlayer = false;
  const StoreProduct* ProductAwaitingAnswer() const { return _asked.empty() ? nullptr : Find(_asked.front()); }
  void Answer(bool isAccepted);

  // Everything that is bought once and for all comes again; then it tells whether that worked.
  void Restore();
  Event<bool> Restored;

  // What the next answers will be.
  int answerFrames = 1;
  std::optional<PurchaseFailure> refuses;
  std::optional<FetchFailure> refusesToFetch;

  struct Kept {
    std::vector<Purchase> unconfirmed, owned;
    BOOST_DESCRIBE_CLASS(Kept, (), (unconfirmed, owned), (), ())
  };

 private:
  std::optional<PurchaseFailure> WhyNot(const std::string& id) const;
  void Add(std::vector<StoreProduct> products);
  void Sell(const std::string& id);

  std::vector<StoreProduct> _products;
  std::vector<std::string> _buying, _asked;
  Kept _kept;
  bool _isInitialized = false, _isFetching = false;
};

}  // namespace Engine
