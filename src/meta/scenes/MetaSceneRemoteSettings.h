#pragma once
#include "engine/base/Describe.h"

enum class MetaOptions { None = 0, Full = 1, FullButNoDialog = 3 };

struct MetaSceneRemoteSettings {
  static MetaOptions GetMetaOption() { return MetaOptions::Full; }  // STAND-IN: not a remote setting yet
  static inline int MetaCurrencyStartingBalance = 0;  // stars of a new player
  BOOST_DESCRIBE_CLASS(MetaSceneRemoteSettings, (), (MetaCurrencyStartingBalance), (), ())
};
