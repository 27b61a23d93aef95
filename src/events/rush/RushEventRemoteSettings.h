#pragma once
#include <string>
#include <vector>

#include "foundation/economy/EventTypeAmount.h"

// Remote settings of the rush race.
struct RushEventRemoteSettings {
  static constexpr const char* DefaultResetTime = "19:00";
  static constexpr const char* DefaultRewardTypes = "4,6,8,10,11,12";
  static constexpr const char* DefaultRewardAmounts = "1,1,1,1,1,1";

  static inline int RushEventUnlockLevel = 30;
  static inline int RushEventTryCount = 1;
  static inline int RushEventDurationSeconds = 3600;
  static inline std::string RushEventResetTime = DefaultResetTime;  // UTC; the tries come back then
  static inline std::string RushEventActiveDays = "1,2,3,4";        // local time

  // The head start of each kind of bot, and the share of the player's points that it gains too.
  static inline float RushBotBaseStartPointWinnerMin = 100, RushBotBaseStartPointWinnerMax = 200;
  static inline float RushBotBaseStartPointRunnerMin = 50, RushBotBaseStartPointRunnerMax = 100;
  static inline float RushBotBaseStartPointBoomerMin = 0, RushBotBaseStartPointBoomerMax = 25;
  static inline float RushBotBaseStartPointLoserMin = 0, RushBotBaseStartPointLoserMax = 0;
  static inline float RushBotPointModifierWinner = 0.75f, RushBotPointModifierRunner = 0.6f;
  static inline float RushBotPointModifierBoomer = 0.85f, RushBotPointModifierLoser = 0;

  static inline std::string RushEventRewardType = DefaultRewardTypes;
  static inline std::string RushEventRewardAmount = DefaultRewardAmounts;

  // The winner's prize, timed rewards in minutes. Unusable lists give a warning and the default prize.
  static std::vector<Game::MenuRewards::EventTypeAmount> Rewards();

  BOOST_DESCRIBE_CLASS(RushEventRemoteSettings, (),
                       (RushEventUnlockLevel, RushEventTryCount, RushEventDurationSeconds, RushEventResetTime,
                        RushEventActiveDays, RushBotBaseStartPointWinnerMin, RushBotBaseStartPointWinnerMax,
                        RushBotBaseStartPointRunnerMin, RushBotBaseStartPointRunnerMax, RushBotBaseStartPointBoomerMin,
                        RushBotBaseStartPointBoomerMax, RushBotBaseStartPointLoserMin, RushBotBaseStartPointLoserMax,
                        RushBotPointModifierWinner, RushBotPointModifierRunner, RushBotPointModifierBoomer,
                        RushBotPointModifierLoser, RushEventRewardType, RushEventRewardAmount),
                       (), ())
};
