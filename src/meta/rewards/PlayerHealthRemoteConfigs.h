#pragma once
#include <optional>

#include "engine/base/Describe.h"

// Remote config of the lives.
struct PlayerHealthRemoteConfigs {
  static inline int MaxPlayerHealth = 5;
  static inline int PlayerHealthCooldownInSeconds = 1800;
  static inline int PlayerHealthRefillAmount = 5;
  static inline int PlayerHealthRefillCost = 900;

  // Set by the season pass: the maximum of a player who owns its premium track, and nothing for any other player.
  static inline std::optional<int> (*PremiumMaxHealth)() = nullptr;

  static int GetMaxPlayerHealth() {
    return PremiumMaxHealth ? PremiumMaxHealth().value_or(MaxPlayerHealth) : MaxPlayerHealth;
  }

  BOOST_DESCRIBE_CLASS(PlayerHealthRemoteConfigs, (),
                       (MaxPlayerHealth, PlayerHealthCooldownInSeconds, PlayerHealthRefillAmount,
                        PlayerHealthRefillCost),
                       (), ())
};
