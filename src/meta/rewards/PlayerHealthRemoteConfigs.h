#pragma once
#include "engine/base/Describe.h"

struct PlayerHealthRemoteConfigs {
  static inline int MaxPlayerHealth = 5;
  static inline int PlayerHealthCooldownInSeconds = 1800;
  static inline int PlayerHealthRefillAmount = 5;
  static inline int PlayerHealthRefillCost = 900;

  static int GetMaxPlayerHealth() { return MaxPlayerHealth; }  // of everyone without a season pass

  BOOST_DESCRIBE_CLASS(PlayerHealthRemoteConfigs, (),
                       (MaxPlayerHealth, PlayerHealthCooldownInSeconds, PlayerHealthRefillAmount,
                        PlayerHealthRefillCost),
                       (), ())
};
