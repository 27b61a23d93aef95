/*
 * Holds the settings of the team battle as changeable statics, one copy for the whole program, so
 * a new value counts from the next read; until then these defaults apply.
 */
#pragma once
#include "engine/base/Describe.h"

struct TeamBattleEventRemoteConfigs {
  static inline bool TeamBattleEventIsActive = true;
  static inline int TeamBattleUnlockLevel = 23;
  // The maps for a won level, by its difficulty.
  static inline int NLevelTeamBattleGain = 1, HLevelTeamBattleGain = 2, VHLevelTeamBattleGain = 3;
  BOOST_DESCRIBE_CLASS(TeamBattleEventRemoteConfigs, (),
                       (TeamBattleEventIsActive, TeamBattleUnlockLevel, NLevelTeamBattleGain, HLevelTeamBattleGain,
                        VHLevelTeamBattleGain),
                       (), ())
};
