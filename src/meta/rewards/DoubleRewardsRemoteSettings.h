#pragma once
#include "engine/base/Describe.h"

// Remote config of the double-rewards boost.
struct DoubleRewardsRemoteSettings {
  static inline bool DoubleRewardsIsActive = true;  // When false the boost never runs and grants are ignored.

  BOOST_DESCRIBE_CLASS(DoubleRewardsRemoteSettings, (), (DoubleRewardsIsActive), (), ())
};
