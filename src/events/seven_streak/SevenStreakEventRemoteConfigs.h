#pragma once
#include <string>

#include "engine/base/Describe.h"

// Remote settings of the seven streak event.
struct SevenStreakEventRemoteConfigs {
  static constexpr const char* DefaultStartTime = "08:00";

  static inline bool SevenStreakEventActive = true;
  static inline int SevenStreakEventRewardCoin = 10000;                    // shared by all who reach the top
  static inline std::string SevenStreakEventActiveDays = "1,2,3,4,5,6,7";  // UTC weekdays, 1 is Monday
  static inline std::string SevenStreakEventStartTime = DefaultStartTime;  // UTC; one period ends and the next begins
  static inline int SevenStreakEventUnlockLevel = 64;
  static inline bool SevenStreakEventAutoPopup = true;
  static inline int SevenStreakEventNextEventWaitSeconds = 1800;  // after a lost climb

  // The share of the other players that survives a step, by the difficulty of the level.
  static inline float ssBotBonusWinMin = 0.88f, ssBotBonusWinMax = 0.92f;
  static inline float ssBotNormalWinMin = 0.62f, ssBotNormalWinMax = 0.75f;
  static inline float ssBotHardWinMin = 0.55f, ssBotHardWinMax = 0.60f;
  static inline float ssBotVHardWinMin = 0.40f, ssBotVHardWinMax = 0.55f;

  static std::string PrizeText();  // the pot as the screens show it

  BOOST_DESCRIBE_CLASS(SevenStreakEventRemoteConfigs, (),
                       (SevenStreakEventActive, SevenStreakEventRewardCoin, SevenStreakEventActiveDays,
                        SevenStreakEventUnlockLevel, SevenStreakEventAutoPopup, SevenStreakEventNextEventWaitSeconds,
                        ssBotBonusWinMin, ssBotBonusWinMax, ssBotNormalWinMin, ssBotNormalWinMax, ssBotHardWinMin,
                        ssBotHardWinMax, ssBotVHardWinMin, ssBotVHardWinMax, SevenStreakEventStartTime),
                       (), ())
};

using SevenStreakSettings = SevenStreakEventRemoteConfigs;
