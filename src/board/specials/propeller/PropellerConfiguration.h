#pragma once

// How strong propellers are in the current level, as chosen by remote config and the triple-plane event.
struct PropellerConfiguration {
  struct ProjectileConfigurationMeta {
    int ProjectileCount;
    bool ProjectileHitsNearby;
  };
  struct ProjectileComboWithRocketConfigurationMeta {
    int ProjectileCount;
    bool ProjectileHitsCrossForRocket;  // the carried rocket lands as a pair of rockets
  };
  struct ProjectileComboWithBombConfigurationMeta {
    int ProjectileCount;
    bool UseRemoteConfigBombSizeConfiguration;
    int BombExplosionRadius;

    int GetBombRadius() const;
  };
  // For the projectiles into which a colour blaster converts pieces.
  struct ProjectileComboWithColorBlasterConfigurationMeta {
    bool ConvertedProjectileDamageNearbyOnStart;
    bool ConvertedProjectileHitsNearby;
  };
  struct ProjectileComboWithPropellerConfigurationMeta {
    bool PlayDefaultAnimation;     // a wave sized by the board, instead of a fixed count
    int GeneratedProjectileCount;  // that fixed count
    bool GeneratedProjectileHitsNearby;
    float PropellerPropellerFireMultiplier;  // projectiles of the wave per active cell
  };

  // Applies the presets in order. A field that none of them writes keeps its value.
  static void InitWithConfiguration();

  static inline bool PropellerTakeOffdamageNearbyOnStart = false;
  static inline ProjectileConfigurationMeta SinglePropeller{1, true};
  static inline ProjectileComboWithRocketConfigurationMeta ComboWithRocketConfiguration{};
  static inline ProjectileComboWithBombConfigurationMeta ComboWithBombConfigurationMeta{};
  static inline ProjectileComboWithColorBlasterConfigurationMeta ComboWithColorBlasterConfigurationMeta{};
  static inline ProjectileComboWithPropellerConfigurationMeta ComboWithPropellerConfigurationMeta{};
};
