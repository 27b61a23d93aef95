/*
 * Holds one MaterialRefs object for the whole program, reachable without an instance.
 */
#pragma once
#include "board/effects/MaterialRefs.h"

class AssetManager {
 public:
  static inline MaterialRefs MaterialReferences;

  static void LoadMaterialReferences();
};
