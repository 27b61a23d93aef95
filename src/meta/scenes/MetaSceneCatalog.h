#pragma once
#include <string>
#include <vector>

#include "engine/assets/AddressedAssets.h"
#include "meta/scenes/AdditionalBackground.h"
#include "meta/scenes/MetaSceneInformation.h"
#include "meta/scenes/MetaSceneMinifiedInformation.h"

namespace Game::MetaScene {

namespace MetaSceneConstants {
inline constexpr const char* MetaSceneFolderName = "MetaScenes";
inline constexpr const char* MetaSceneNamePrefix = "";
inline constexpr const char* CatalogPath = "MetaScenes/Catalog";
}  // namespace MetaSceneConstants

// One published version of a scene.
struct AssetReferenceInformation {
  int versionNumber = 1;
  Engine::AssetReference assetReference;
};
BOOST_DESCRIBE_STRUCT(AssetReferenceInformation, (), (versionNumber, assetReference))

// All published versions of a scene that is loaded by address.
struct AssetReferenceContainer {
  std::string metaSceneId;
  std::vector<AssetReferenceInformation> assetReferenceInformations;
};
BOOST_DESCRIBE_STRUCT(AssetReferenceContainer, (), (metaSceneId, assetReferenceInformations))

// The asset that lists which scenes exist and where they are loaded from, and what all of them share.
struct MetaSceneCatalog {
  Engine::Sprite nonMetaBackgroundSprite, nonMetaInGameBackgroundSprite;
  Engine::Sprite connectItemsGameModeBackgroundSprite, endlessLeagueInGameBackgroundSprite;
  std::vector<MetaSceneMinifiedInformation> metaSceneMinifiedInformations;
  std::vector<std::string> builtInMetaSceneIds;
  std::vector<AssetReferenceContainer> metaSceneAssetReferenceContainers;
  Engine::LocalisedText metaSceneCompletedLocalizedString;
  Ref<MetaSceneAdditionalBgImage> metaSceneAdditionalBgImageTemplate;
  Ref<Object> endlessLeagueSpineMetaSceneItemTemplate;

  static std::shared_ptr<MetaSceneCatalog> Load();  // an empty one when the asset is broken
};
BOOST_DESCRIBE_STRUCT(MetaSceneCatalog, (),
                      (nonMetaBackgroundSprite, nonMetaInGameBackgroundSprite, connectItemsGameModeBackgroundSprite,
                       endlessLeagueInGameBackgroundSprite, metaSceneMinifiedInformations, builtInMetaSceneIds,
                       metaSceneAssetReferenceContainers, metaSceneCompletedLocalizedString,
                       metaSceneAdditionalBgImageTemplate, endlessLeagueSpineMetaSceneItemTemplate))

}  // namespace Game::MetaScene
