#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/data/RecordDescription.h"

// The catalogue of what is sold for money, as it comes from afar.
namespace Brivanta::MarketingSDK::Core::IAP {

BOOST_DEFINE_ENUM_CLASS(IAPInfoSource, Firebase, Brivanta)
BOOST_DEFINE_ENUM_CLASS(ProductType, Consumable, NonConsumable, Subscription)
BOOST_DEFINE_ENUM_CLASS(SortType, None, HighToLowPrice, LowToHighPrice, HighToLowNumber, LowToHighNumber)
BOOST_DEFINE_ENUM_CLASS(ItemType, IapItem, Bundle)

struct BundleContent {
  std::string languageCode, title, description;

  static constexpr Engine::Note Notes[] = {{"languageCode", "lang"}};
  BOOST_DESCRIBE_CLASS(BundleContent, (), (languageCode, title, description), (), ())
};

struct BadgeContent {
  std::string lang, title;
  BOOST_DESCRIBE_CLASS(BadgeContent, (), (lang, title), (), ())
};

struct BadgeInfo {
  std::vector<BadgeContent> contents;
  int type = 0;
  std::string text;

  static constexpr Engine::Note Notes[] = {{"contents", "content"}};
  BOOST_DESCRIBE_CLASS(BadgeInfo, (), (contents, type, text), (), ())
};

struct IAPKeyInfo {
  std::string iosKey, androidKey;
  float usdPrice = 0;

  static constexpr Engine::Note Notes[] = {{"iosKey", "ios_key"}, {"androidKey", "android_key"}, {"usdPrice", "price"}};
  BOOST_DESCRIBE_CLASS(IAPKeyInfo, (), (iosKey, androidKey, usdPrice), (), ())
};

struct ProductContent {
  std::string userDataKey;
  int count = 0, value = 0;

  static constexpr Engine::Note Notes[] = {{"userDataKey", "key"}};
  BOOST_DESCRIBE_CLASS(ProductContent, (), (userDataKey, count, value), (), ())
};

struct IAPProductData {
  std::string id, name;
  std::vector<BundleContent> bundleContent;
  std::vector<BadgeInfo> badge;
  IAPKeyInfo iapKey;
  std::vector<ProductContent> products;
  int stockCount = -1;  // below 0: unlimited
  ProductType productType = ProductType::Consumable;
  bool premiumProvider = false;
  int remainingTime = -1;  // seconds; -1: no end
  std::optional<std::vector<std::string>> preRequisiteItemIds;
  bool isActive = true;

  BOOST_DESCRIBE_CLASS(IAPProductData, (),
                       (id, name, bundleContent, badge, iapKey, products, stockCount, productType, premiumProvider,
                        remainingTime, preRequisiteItemIds, isActive),
                       (), ())
};

struct MarketItemInfo {
  ItemType itemType = ItemType::IapItem;
  IAPProductData iapData;
  int sortNumber = 0;
  bool collapse = false;
  BOOST_DESCRIBE_CLASS(MarketItemInfo, (), (itemType, iapData, sortNumber, collapse), (), ())
};

struct MarketList {
  std::vector<MarketItemInfo> items;
  std::string placement;
  SortType sort = SortType::None;
  int collapsedStateBundleCount = 0;
  BOOST_DESCRIBE_CLASS(MarketList, (), (items, placement, sort, collapsedStateBundleCount), (), ())
};

struct OfferItemInfo {
  std::string key;
  IAPProductData iapData;
  int sortNumber = 0;
  BOOST_DESCRIBE_CLASS(OfferItemInfo, (), (key, iapData, sortNumber), (), ())
};

struct OfferList {
  std::vector<OfferItemInfo> items;
  std::string placement;
  BOOST_DESCRIBE_CLASS(OfferList, (), (items, placement), (), ())
};

struct IAPInfo {
  std::vector<MarketList> marketList;
  std::vector<OfferList> offerList;

  // False, with the reason, for a catalogue without lists or with a product that has no store key.
  bool IsUsable(std::string& error) const;

  BOOST_DESCRIBE_CLASS(IAPInfo, (), (marketList, offerList), (), ())
};

}  // namespace Brivanta::MarketingSDK::Core::IAP
