/*
 * Loads the store's sprite config on first use and answers lookups by bundle id from it.
 * Initialize reads the asset afresh, and the static reset lets go of it, after which the next
 * lookup loads it again.
 */
#include "store/shop/StoreSpriteManager.h"

#include "engine/assets/Resources.h"
#include "engine/data/Record.h"
#include "foundation/managers/StaticReset.h"

static const StaticReset storeSpritesReset(&StoreSpriteManager::ResetStaticVariables);

void StoreSpriteManager::Initialize() {
  _holder = Engine::Resources::Load<StoreUIConfig>("StoreUIConfig");
  // An empty config stands in for a missing asset, so Config can dereference the holder.
  if (!_holder) _holder = std::make_shared<StoreUIConfig>();
}

const StoreUIConfig& StoreSpriteManager::Config() {
  if (!_holder) Initialize();
  return *_holder;
}

const BundleItemTheme& StoreSpriteManager::GetBundleItemTheme(const std::string& bundleId) {
  const auto& types = Config().bundleItemThemeTypeDictionary;
  const auto& themes = Config().bundleThemeTypeConfigDictionary;
  // Both steps must succeed: an id mapped to Purple still gets Default if Purple has no theme
  // entry.
  const bool hasTheme = types.contains(bundleId) && themes.contains(types.at(bundleId));
  return themes.at(hasTheme ? types.at(bundleId) : BundleThemeType::Default);
}

Engine::Sprite StoreSpriteManager::GetBundleArtwork(const std::string& bundleId) {
  const auto& artworks = Config().bundleItemArtworkDictionary;
  return artworks.contains(bundleId) ? artworks.at(bundleId) : Config().defaultBundleArtworkSprite;
}
