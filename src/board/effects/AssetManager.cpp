/*
 * Copies the loaded record into a static one; if loading fails, the former references stay.
 */
#include "board/effects/AssetManager.h"

#include "engine/data/Record.h"

ENGINE_RECORD(std::shared_ptr<MaterialRefs>);

void AssetManager::LoadMaterialReferences() {
  if (const auto loaded = Engine::Resources::Load<MaterialRefs>("MaterialRefs")) MaterialReferences = *loaded;
}
