/*
 * Declares the store's visual config and the static lookup that serves it. A bundle id leads
 * directly to an artwork, but reaches its theme in two steps, through a theme type, so several
 * bundles can share one theme.
 */
#pragma once
#include <memory>
#include <string>

#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "foundation/Names.h"
#include "foundation/records/SerializedDictionary.h"

BOOST_DEFINE_ENUM_CLASS(BundleThemeType, Default, Purple)

// The colours and sprites of a bundle's card.
struct BundleItemTheme {
  Engine::Sprite backgroundSprite;
  Color textureColor;
  std::shared_ptr<Engine::Material> nameFont;
  Engine::Sprite cellOuterBackgroundSprite, cellInnerBackgroundSprite, costButtonSprite;

  BOOST_DESCRIBE_CLASS(BundleItemTheme, (),
                       (backgroundSprite, textureColor, nameFont, cellOuterBackgroundSprite, cellInnerBackgroundSprite,
                        costButtonSprite),
                       (), ())
};

using BundleItemArtworkDictionary = SerializedDictionary<std::string, Engine::Sprite>;
using BundleItemThemeTypeDictionary = SerializedDictionary<std::string, BundleThemeType>;
using BundleThemeTypeConfigDictionary = SerializedDictionary<BundleThemeType, BundleItemTheme>;

// The asset that gives each product its artwork and theme.
struct StoreUIConfig {
  Engine::Sprite defaultBundleArtworkSprite;
  BundleItemArtworkDictionary bundleItemArtworkDictionary;
  BundleItemThemeTypeDictionary bundleItemThemeTypeDictionary;
  // Needs an entry for Default, which serves ids without a usable theme.
  BundleThemeTypeConfigDictionary bundleThemeTypeConfigDictionary;

  BOOST_DESCRIBE_CLASS(StoreUIConfig, (),
                       (defaultBundleArtworkSprite, bundleItemArtworkDictionary, bundleItemThemeTypeDictionary,
                        bundleThemeTypeConfigDictionary),
                       (), ())
};

// Looks up the artwork and theme of a product, with the defaults for an unknown one.
class StoreSpriteManager {
 public:
  static void Initialize();
  // The reference points into the loaded config. Do not keep it across Initialize or
  // ResetStaticVariables, which let go of that config.
  static const BundleItemTheme& GetBundleItemTheme(const std::string& bundleId);
  static Engine::Sprite GetBundleArtwork(const std::string& bundleId);
  static void ResetStaticVariables() { _holder.reset(); }

 private:
  static const StoreUIConfig& Config();

  // Null until the first load and after a reset, so read it through Config, which loads on demand.
  static inline std::shared_ptr<StoreUIConfig> _holder;
};
