#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"

// How often an older build sold one bundle.
struct BundleSaveData {
  std::string id;
  bool enabled = false;
  int soldCount = 0;

  void SetStatus(bool isEnabled) { enabled = isEnabled; }

  BOOST_DESCRIBE_CLASS(BundleSaveData, (), (id, enabled, soldCount), (), ())
};

// The store's saved data.
struct IAPManagerSaveData {
  static inline std::map<std::string, BundleSaveData> SavedBundles;  // written only by older builds
  static inline std::vector<std::string> PurchasedProductIds;        // paid but not granted yet, once per purchase
  static inline std::vector<std::string> ShownRescueOfferIds;        // offers whose "bundle_join" event was sent

  static void ReceivePurchaseCompletedEvent(const std::string& productId);
  static void GivenRewardsForPurchase(const std::string& productId);
  static bool IsPending(const std::string& productId);

  static constexpr MergeRule Merging[] = {{Merge::Grows, "SavedBundles ShownRescueOfferIds"},
                                          {Merge::OfDevice, "PurchasedProductIds"}};
  BOOST_DESCRIBE_CLASS(IAPManagerSaveData, (), (SavedBundles, PurchasedProductIds, ShownRescueOfferIds), (), ())
};
