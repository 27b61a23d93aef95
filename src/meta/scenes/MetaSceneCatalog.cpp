#include "meta/scenes/MetaSceneCatalog.h"

#include "engine/data/RegisterComponent.h"
#include "engine/data/Resources.h"

namespace Game::MetaScene {

std::shared_ptr<MetaSceneCatalog> MetaSceneCatalog::Load() {
  auto catalog = Engine::Resources::Load<MetaSceneCatalog>(MetaSceneConstants::CatalogPath);
  return catalog ? catalog : std::make_shared<MetaSceneCatalog>();
}

}  // namespace Game::MetaScene
