#pragma once
#include <memory>
#include <string>
#include <vector>

#include "foundation/managers/Singleton.h"
#include "store/purchases/AdditionalProductFetcher.h"

namespace Game::Modules::InAppPurchasing {

// Turns purchase requests into purchases of the SDK, and its results into signals. A completed purchase stays in a
// saved list and is sent again until an IAPPurchaseHandler has granted it.
class IAPManager : public Singleton<IAPManager> {
 public:
  static bool TryGetProductInfo(const std::string& productId, Iap::ProductInfo& productInfo);  // warns when unknown
  static void RestorePurchase();

  void Initialize();
  void PurchaseProduct(const std::string& productId, const std::string& purchaseScreen);
  void FetchAdditionalProducts(const std::vector<Iap::IAPProductDefinition>& definitions);
  void SendIAPInfoUpdateForOffers();

  void OnCreated() override;
  void OnFrame() override;

 private:
  void CreateAdditionalProductFetcher();
  void OnPurchaseCompleted(const std::string& productId, const std::string& screenName);

  bool _isInitialized = false;
  std::unique_ptr<AdditionalProductFetcher> _additionalProductFetcher;
  float _purchaseCheckCooldown = 10, _purchaseCheckerTimer = 0;

  BOOST_DESCRIBE_CLASS(IAPManager, (Component), (), (), ())
};

}  // namespace Game::Modules::InAppPurchasing
