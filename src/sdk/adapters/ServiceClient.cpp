/*
 * Keeps one lasting id per service: "Abc" is stored under "MarketingSDK_LocalIdForAbc", apart from
 * the others.
 */
#include "sdk/adapters/ServiceClient.h"

#include "engine/data/Bytes.h"
#include "engine/storage/Preferences.h"

std::string KeptServiceId(const std::string& service) {
  const std::string key = "MarketingSDK_LocalIdFor" + service;
  std::string id = Engine::Preferences::GetText(key);
  if (id.empty()) Engine::Preferences::SetText(key, id = "local-" + Engine::RandomUuid());
  return id;
}
