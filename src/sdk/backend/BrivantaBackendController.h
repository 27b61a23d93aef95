#pragma once
#include "sdk/core/MarketingSDK.h"

// Sends GraphQL queries for the SDK's own modules.
struct BrivantaBackendController {
  template <class T>
  static void SendQueryForAwsJson(const std::string& jsonKey, const std::string& query,
                                  const BackendServiceManager::Variables& variables,
                                  const Engine::Action<bool, T>& callback, int timeout, bool usePingTest = false,
                                  bool isCancelableWhenInBackground = false,
                                  const std::optional<Engine::Cancellation>& cancellation = {}) {
    MarketingSDK::BackendServiceManager().SendQueryForJson<T>(
        jsonKey, query, callback, variables, isCancelableWhenInBackground, timeout, usePingTest, cancellation);
  }
};
