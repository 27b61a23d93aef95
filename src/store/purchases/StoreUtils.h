#pragma once
#include <optional>
#include <string>
#include <vector>

#include "meta/rewards/MenuRewardsData.h"
#include "store/purchases/StoreTypes.h"

namespace Brivanta::MarketingSDK::Core::IAP {
struct ProductInfo;
}

// Conversions of catalogue records that the store and the offers share.
class StoreUtils {
 public:
  static std::string GetPriceText(float price);  // plain digits, at most seven of them significant
  static std::string GetIAPCostText(float price, const std::string& currencyCode);
  static std::string GetIAPCostText(const IAPProductMeta& meta) {
    return GetIAPCostText(meta.price, meta.currencyCode);
  }
  static IAPProductMeta GetMeta(const Iap::ProductInfo& info);

  static std::vector<IAPItemReward> GetIAPItemRewardsFromIAPProductData(const IAPProductData* record);
  static std::vector<EventTypeAmount> GetEvenTypeAmountsFromIAPItemRewards(const std::vector<IAPItemReward>& rewards);
  // Gold, unlimited lives and board elements, in this order and with times in minutes. Other kinds are dropped.
  static MenuRewardsDatas GetRewardsToShow(const std::vector<IAPItemReward>& rewards, bool areTimesInSeconds = false);
  static bool ContainBooster(const MenuRewardsDatas& records);

  // These two give empty texts when there are no entries.
  static Iap::BundleContent GetBundleContentInfoForLanguage(const std::vector<Iap::BundleContent>& entries);
  static Iap::BundleContent GetBundleContentInfoForEnglish(const std::vector<Iap::BundleContent>& entries);
  static const Iap::BadgeInfo* GetFirstBadge(const IAPProductData* record);
  static std::optional<std::string> GetBadgeTitleFromContent(const Iap::BadgeInfo* badge);
  static DateTime GetDisplayEndTimeForIAPProductData(const IAPProductData& record);  // NoEndTime for no end

  // These two throw for an unknown name.
  static Game::Store::BadgeType ParseBadgeType(const std::string& text);
  static Game::Store::BorderType ParseBorderType(const std::string& text);

  static bool IsUnlimitedBooster(EventRewardType kind);
  static bool IsCountedBooster(EventRewardType kind);
  static bool IsSuperPower(EventRewardType kind);
  static bool DoesProductIdExist(const std::string& productId);  // with an active record
};
