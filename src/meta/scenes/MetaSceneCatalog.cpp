/*
 * Loads the catalog from its fixed path and substitutes an empty one on failure, so callers never
 * receive null.
 */
#include "meta/scenes/MetaSceneCatalog.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"

namespace Game::MetaScene {

std::shared_ptr<MetaSceneCatalog> MetaSceneCatalog::Load() {
  auto catalog = Engine::Resources::Load<MetaSceneCatalog>(MetaSceneConstants::CatalogPath);
  return catalog ? catalog : std::make_shared<MetaSceneCatalog>();
}

}  // namespace Game::MetaScene
