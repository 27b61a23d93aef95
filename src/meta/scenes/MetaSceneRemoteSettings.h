#pragma once
#include "engine/base/Describe.h"

struct MetaSceneRemoteSettings {
  static inline int MetaCurrencyStartingBalance = 0;  // stars of a new player
  BOOST_DESCRIBE_CLASS(MetaSceneRemoteSettings, (), (MetaCurrencyStartingBalance), (), ())
};
