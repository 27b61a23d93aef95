#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "foundation/records/SerializedDictionary.h"

// Remote config of the relative difficulty system.
struct RdsRemoteConfigs {
  static inline bool RdsActive = false;
  static inline int RdsMinMoveCount = 13;
  // Moves per unit of difference between the player's and the expected performance, by level number.
  static inline float RdsKConstantsBefore50 = 50;
  static inline float RdsKConstantsBetween50and100 = 20;
  static inline float RdsKConstantsAfter100 = 15;
  // Limits of the result, as shares of the level's own move count.
  static inline float RdsNextLvlMoveModifierLimitMin = 0.9f;
  static inline float RdsNextLvlMoveModifierLimitMax = 1.2f;
  static inline int RdsEffectiveLastGameCount = 5;
  static inline std::string RdsExpectedOverride;                  // {"12": 2.5} sets the expected tries of level 12
  static inline std::vector<float> RdsExpectedOverrideAllValues;  // replaces the whole table, from level 1 on

  // Empty when the key is empty or unreadable.
  static std::optional<SerializedDictionary<std::string, float>> GetRdsExpectedOverrideValues();

  BOOST_DESCRIBE_CLASS(RdsRemoteConfigs, (),
                       (RdsActive, RdsMinMoveCount, RdsKConstantsBefore50, RdsKConstantsBetween50and100,
                        RdsKConstantsAfter100, RdsNextLvlMoveModifierLimitMin, RdsNextLvlMoveModifierLimitMax,
                        RdsEffectiveLastGameCount, RdsExpectedOverride, RdsExpectedOverrideAllValues),
                       (), ())
};
