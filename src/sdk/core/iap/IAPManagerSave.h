#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"

// The purchase count and total payment for one product.
struct IAPItemSoldData {
  std::string Id;
  int PurchasedCount = 0;
  double TotalPayment = 0;  // US dollars
  BOOST_DESCRIBE_CLASS(IAPItemSoldData, (), (Id, PurchasedCount, TotalPayment), (), ())
};

// The saved purchase history.
struct IAPManagerSave {
  static inline std::map<std::string, IAPItemSoldData> SoldItems;  // by product id

  static inline std::vector<std::string> HandledReceipts;  // the latest ones

  // Returns false if the product was never bought.
  static bool TryGetIAPSaveData(const std::string& productId, IAPItemSoldData& data) {
    const auto found = SoldItems.find(productId);
    if (found != SoldItems.end()) data = found->second;
    return found != SoldItems.end();
  }
  static constexpr MergeRule Merging[] = {{Merge::Grows, "*"}};
  BOOST_DESCRIBE_CLASS(IAPManagerSave, (), (SoldItems, HandledReceipts), (), ())
};
