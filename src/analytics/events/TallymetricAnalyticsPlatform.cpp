#include "engine/data/EnumWords.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/util/UserUtils.h"

namespace {

// Turns the SDK's generic analytics calls into Tallymetric events.
// STAND-IN: only purchases are forwarded; the ad logs and level progress are missing.
class TallymetricAnalyticsPlatform : public AnalyticsPlatformBase {
 public:
  AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Tallymetric; }
  std::string UserId() const override { return UserUtils::UserId(); }
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }

  void LogPurchaseEvent(const Brivanta::MarketingSDK::Core::IAP::IAPProductData& product,
                        const Brivanta::MarketingSDK::Core::IAP::ProductInfo& inStore, const std::string& receipt,
                        const std::string& gameScreen) override {
    MarketingSDK::Tallymetric().SendIAPEvent(product.name, inStore.id, Engine::EnumName(product.productType),
                                             product.iapKey.usdPrice, receipt, inStore.meta.currencyCode,
                                             inStore.meta.price, std::nullopt, gameScreen);
  }
};

const Engine::RegisterKind<AnalyticsPlatformBase, TallymetricAnalyticsPlatform> tallymetricModule("Tallymetric");

}  // namespace
