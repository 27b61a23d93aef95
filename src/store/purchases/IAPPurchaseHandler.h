#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/Names.h"
#include "store/purchases/StoreTypes.h"
#include "store/purchases/WarningProps.h"

// Sells some products for one feature, which owns it by a shared_ptr. It also grants completed purchases of these
// products that it did not start, such as those of an earlier run.
class IAPPurchaseHandler : public Tracked, public std::enable_shared_from_this<IAPPurchaseHandler> {
 public:
  // Gives the rewards and returns whether it did; otherwise the purchase stays pending. Whatever it saves is written
  // in one transaction with the removal of the pending entry.
  using PurchaseCompletedDelegate = std::function<bool(const std::string& productId)>;
  using SuccessCallback = Action<std::string>;
  using FailureCallback = Action<std::string, IAPFailureReason>;

  // `onUpdated` and `onInitialized` may be called before the constructor returns.
  IAPPurchaseHandler(const std::string& productId, PurchaseCompletedDelegate onPurchased,
                     const Action<::IAPProductMeta>& onUpdated, Action<IAPPurchaseHandler&> onInitialized);
  IAPPurchaseHandler(std::vector<std::string> productIds, PurchaseCompletedDelegate onPurchased,
                     Action<std::string, ::IAPProductMeta> onUpdated, Action<IAPPurchaseHandler&> onInitialized);

  // Every product has an active catalogue record and store information.
  bool IsAvailable() const { return _isAvailable; }
  // From a successful Purchase call to its result. It is still true inside the grant routine.
  bool IsPurchasing() const { return !_purchasingProductId.empty(); }

  // These describe the first product. The id is empty and the data null without a catalogue record.
  std::string ProductId() const;
  const ::IAPProductData* IAPProductData() const;
  ::IAPProductMeta IAPProductMeta() const;

  // A failure also opens the warning popup.
  void Purchase(const std::string& screenName, SuccessCallback onComplete = {}, FailureCallback onFailed = {});
  void Purchase(const std::string& productId, const std::string& screenName, SuccessCallback onComplete,
                FailureCallback onFailed);

  void RemoveListeners();  // forgets the purchase under way
  void Dispose();

 private:
  void Construct();
  void FillDefaultProductMetas();
  bool ReadMeta(const std::string& productId);
  void UpdateIAPProductData();
  void CheckAndStartInitializeFlow();
  void CheckProductsAvailability();
  void OnAdditionalProductsFetched();
  void Initialized();
  void OnIAPInfoUpdated();
  void OnProductSucceeded(const std::string& productId, const std::string& screenName);
  void OnProductFailed(const std::string& productId, IAPFailureReason reason);
  bool AreAllRecordsActive() const;

  SuccessCallback OnPurchaseSuccess;
  FailureCallback OnPurchaseFailed;
  Action<std::string, ::IAPProductMeta> OnProductUpdated;
  Action<IAPPurchaseHandler&> OnInitialized;
  PurchaseCompletedDelegate _purchaseCompletedDelegate;
  bool _isAvailable = false;
  std::vector<std::string> _productIds;
  std::map<std::string, ::IAPProductData> _iapProductData;
  std::map<std::string, ::IAPProductMeta> _iapProductMetas;  // of the products whose store information is known
  std::string _purchasingProductId;
};
