/*
 * Keeps the projectile count of a propeller and the bomb radius of its combo as static values
 * shared by the whole program.
 */
#pragma once
#include "foundation/config/RemoteConfigs.h"

// How strong propellers are in the current level.
struct PropellerConfiguration {
  struct ProjectileConfigurationMeta {
    int ProjectileCount;
  };
  struct ProjectileComboWithBombConfigurationMeta {
    bool UseRemoteConfigBombSizeConfiguration;
    int BombExplosionRadius;

    int GetBombRadius() const {
      // With the defaults {true, 1} the fixed radius is ignored: the result is 2, or 1 while the
      // nerf is active.
      if (!UseRemoteConfigBombSizeConfiguration) return BombExplosionRadius;
      return RemoteConfigs::BombExplosionNerfActive ? 1 : 2;
    }
  };
  static void InitWithConfiguration() {}

  static inline ProjectileConfigurationMeta SinglePropeller{1};
  static inline ProjectileComboWithBombConfigurationMeta ComboWithBombConfigurationMeta{true, 1};
};
