/*
 * Forwards each query unchanged to the service that MarketingSDK provides and keeps no state.
 */
#pragma once
#include "sdk/core/MarketingSDK.h"

// Sends GraphQL queries for the SDK's own modules.
struct BrivantaBackendController {
  template <class T>
  static void SendQueryForAwsJson(const std::string& jsonKey, const std::string& query,
                                  const BackendServiceManager::Variables& variables,
                                  const Engine::Action<bool, T>& callback, const QueryOptions& options) {
    // The service takes the callback before the variables, the reverse of this method's
    // parameters.
    MarketingSDK::BackendServiceManager().SendQueryForJson<T>(jsonKey, query, callback, variables, options);
  }
};
