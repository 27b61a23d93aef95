/*
 * Makes up an id when a key is first asked for and returns the stored one afterwards.
 */
#include "sdk/adapters/LocalClient.h"

#include "engine/data/Bytes.h"
#include "engine/storage/Preferences.h"

std::string LocalClient::KeptId(const char* key) {
  std::string id = Engine::Preferences::GetText(key);
  if (id.empty()) Engine::Preferences::SetText(key, id = "local-" + Engine::RandomUuid());
  return id;
}
