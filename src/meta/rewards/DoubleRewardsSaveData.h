#pragma once
#include "sdk/core/MarketingSDK.h"

// Until when rewards count twice; they never do yet.
struct DoubleRewardsSaveData {
  static void UpdateUserDataByBackend(const BackendServiceManager::UserData& /*userData*/) {}
};
