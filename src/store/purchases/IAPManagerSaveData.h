#pragma once
#include <map>
#include <string>

#include "engine/base/Describe.h"

struct BundleSaveData {
  std::string id;
  bool enabled = false;
  int soldCount = 0;
  BOOST_DESCRIBE_CLASS(BundleSaveData, (), (id, enabled, soldCount), (), ())
};

// What the store remembers.
struct IAPManagerSaveData {
  static inline std::map<std::string, BundleSaveData> SavedBundles;  // only older builds have written here
  BOOST_DESCRIBE_CLASS(IAPManagerSaveData, (), (SavedBundles), (), ())
};
