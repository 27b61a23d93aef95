#pragma once

// How strong propellers are in the current level.
struct PropellerConfiguration {
  struct ProjectileConfigurationMeta {
    int ProjectileCount;
  };
  static void InitWithConfiguration() {}
  static inline ProjectileConfigurationMeta SinglePropeller{1};
};
