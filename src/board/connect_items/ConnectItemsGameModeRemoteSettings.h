#pragma once
#include <string>

#include "engine/base/Describe.h"

// Remote config of the connect-items mode.
struct ConnectItemsGameModeRemoteSettings {
  // Entries of the form NUMBER_ID: the connect level with that id is played once before the level with that number.
  static inline std::string ConnectLevelInfo =
      "5_CI3,10_CI1,15_CI4,20_CI5,25_CI6,30_CI7,35_CI8,40_CI9,45_CI10,50_CI11,55_CI12,60_CI13,70_CI14,80_CI15,90_CI16,"
      "100_CI17,150_CI18,200_CI19,250_CI20,300_CI21,350_CI22,400_CI23,450_CI24";
  static inline int ConnectLevelGoldReward = 50;
  static inline bool ConnectLevelActive = false;

  static bool IsGivenLevelAConnectLevel(int levelToCheck, std::string& levelId);

  BOOST_DESCRIBE_CLASS(ConnectItemsGameModeRemoteSettings, (),
                       (ConnectLevelInfo, ConnectLevelGoldReward, ConnectLevelActive), (), ())
};
