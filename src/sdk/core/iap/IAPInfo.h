#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/data/RecordDescription.h"
#include "engine/frame/Time.h"

// The catalogue of in-app purchases, as remote config or the backend sends it.
namespace Brivanta::MarketingSDK::Core::IAP {

BOOST_DEFINE_ENUM_CLASS(IAPInfoSource, Firebase, Brivanta)
BOOST_DEFINE_ENUM_CLASS(ProductType, Consumable, NonConsumable, Subscription)
BOOST_DEFINE_ENUM_CLASS(SortType, None, HighToLowPrice, LowToHighPrice, HighToLowNumber, LowToHighNumber)
BOOST_DEFINE_ENUM_CLASS(ItemType, IapItem, Bundle)

// A product's title and description in one language.
struct BundleContent {
  std::string languageCode, title, description;

  static constexpr Engine::Note Notes[] = {{"languageCode", "lang"}};
  BOOST_DESCRIBE_CLASS(BundleContent, (), (languageCode, title, description), (), ())
};

// A badge's title in one language.
struct BadgeContent {
  std::string lang, title;
  BOOST_DESCRIBE_CLASS(BadgeContent, (), (lang, title), (), ())
};

// A badge that is shown on a product.
struct BadgeInfo {
  std::vector<BadgeContent> contents;
  int type = 0;
  std::string text;

  static constexpr Engine::Note Notes[] = {{"contents", "content"}};
  BOOST_DESCRIBE_CLASS(BadgeInfo, (), (contents, type, text), (), ())
};

// A product's ids in the app stores, and its price in US dollars.
struct IAPKeyInfo {
  std::string iosKey, androidKey;
  double usdPrice = 0;

  static constexpr Engine::Note Notes[] = {{"iosKey", "ios_key"}, {"androidKey", "android_key"}, {"usdPrice", "price"}};
  BOOST_DESCRIBE_CLASS(IAPKeyInfo, (), (iosKey, androidKey, usdPrice), (), ())
};

// One item that a product grants.
struct ProductContent {
  std::string userDataKey;
  int count = 0, value = 0;

  static constexpr Engine::Note Notes[] = {{"userDataKey", "key"}};
  BOOST_DESCRIBE_CLASS(ProductContent, (), (userDataKey, count, value), (), ())
};

// The catalogue's data for one product.
struct IAPProductData {
  std::string id, name;
  std::vector<BundleContent> bundleContent;
  std::vector<BadgeInfo> badge;
  IAPKeyInfo iapKey;
  std::vector<ProductContent> products;
  int stockCount = -1;  // below 0: unlimited
  ProductType productType = ProductType::Consumable;
  bool premiumProvider = false;
  int remainingTime = -1;        // seconds from the arrival on; -1: no end
  Engine::DateTime arrivalTime;  // UTC; IAPManager sets it
  std::optional<std::vector<std::string>> preRequisiteItemIds;
  bool isActive = true;

  BOOST_DESCRIBE_CLASS(IAPProductData, (),
                       (id, name, bundleContent, badge, iapKey, products, stockCount, productType, premiumProvider,
                        remainingTime, preRequisiteItemIds, isActive),
                       (), ())
};

// A product in a store list, with its sort position.
struct MarketItemInfo {
  ItemType itemType = ItemType::IapItem;
  IAPProductData iapData;
  int sortNumber = 0;
  bool collapse = false;
  BOOST_DESCRIBE_CLASS(MarketItemInfo, (), (itemType, iapData, sortNumber, collapse), (), ())
};

// The store products of one placement.
struct MarketList {
  std::vector<MarketItemInfo> items;
  std::string placement;
  SortType sort = SortType::None;
  int collapsedStateBundleCount = 0;
  BOOST_DESCRIBE_CLASS(MarketList, (), (items, placement, sort, collapsedStateBundleCount), (), ())
};

// A product in an offer list.
struct OfferItemInfo {
  std::string key;
  IAPProductData iapData;
  int sortNumber = 0;
  BOOST_DESCRIBE_CLASS(OfferItemInfo, (), (key, iapData, sortNumber), (), ())
};

// The offers of one placement.
struct OfferList {
  std::vector<OfferItemInfo> items;
  std::string placement;
  BOOST_DESCRIBE_CLASS(OfferList, (), (items, placement), (), ())
};

// The whole catalogue.
struct IAPInfo {
  std::vector<MarketList> marketList;
  std::vector<OfferList> offerList;

  // False, with the reason, for a catalogue without lists or with a product that has no store key.
  bool IsUsable(std::string& error) const;

  BOOST_DESCRIBE_CLASS(IAPInfo, (), (marketList, offerList), (), ())
};

}  // namespace Brivanta::MarketingSDK::Core::IAP
