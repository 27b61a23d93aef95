#pragma once
#include "board/effects/MaterialRefs.h"

// Loads and holds the materials that code refers to.
class AssetManager {
 public:
  static inline MaterialRefs MaterialReferences;

  static void LoadMaterialReferences();
};
