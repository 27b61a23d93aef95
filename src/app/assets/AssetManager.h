#pragma once
#include <memory>

#include "engine/draw/Material.h"

// Materials that many things share.
struct MaterialRefs {
  std::shared_ptr<Engine::Material> defaultSpriteMat, colorBlasterSpriteMat;
};

class AssetManager {
 public:
  static inline MaterialRefs MaterialReferences;
};
