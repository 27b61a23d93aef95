/*
 * Holds the popup settings as static fields whose initial values serve as defaults, and describes
 * them by name. The priorities are one JSON text, which GetManagerPriority parses on first use and
 * then keeps as a map. The other settings stay plain numbers and texts that are not checked here.
 */
#pragma once
#include <string>

#include "events/framework/EventTypes.h"

// Remote settings of the automatic popups.
struct EventSystemRemoteConfigs {
  // Applies only without the order that the game ships in assets/Constants/RemoteConfig.json.
  static constexpr const char* DefaultManagerPriorities =
      R"({"WelcomeBackGift":0,"MilestoneRewards":1,"RateUsPop":10,"LimitedTimeOffersBundle":30,)"
      R"("ChainRewardsEventType1":40,"ChainRewardsEventType2":41,"JourneyPassEvent":50,"ProgressiveRewards":60,)"
      R"("Team":20,"SuperPower":70,"BadgeRaceEvent":500,"PiggyBank":100,"SevenStreakEvent":900,"WinStreakEvent":1001,)"
      R"("TeamBattleEvent":1003,"TriplePlaneEvent":201,"DoubleColorBlasterEvent":200,"RushEvent":1005,)"
      R"("MultiBundleOfferEvent":42,"LevelRace":1002,"TeamProgressiveEvent":1004})";

  // A JSON object from names of ManagerIdentifierName to numbers. A change after the first lookup
  // takes effect only when the text is parsed again.
  static inline std::string ManagerPriorities = DefaultManagerPriorities;
  static inline int AutoPopupMaxCountAtOnce = 3;
  static inline int AutoPopupMaxCountInARow = 0;  // of all popups since the level's end; 0: no limit
  static inline int EventsAutoPopCountForEachState = 1;

  // Values of AutoPopType.
  static inline int RushEventAutoPopType = 2;
  static inline int LevelRaceAutoPopType = 3;
  static inline int StreakVoyageAutoPopType = 3;
  static inline int TeamProgressiveAutoPopType = 2;
  static inline int TeamBattleAutoPopType = 5;
  static inline int BadgeRaceAutoPopType = 4;

  static inline int minGoldForAutoPopConditions = 900;
  static inline int AutoPopConditionsMinLevelInterval = 10;
  // Numbers of ConditionTriggeredAutoPopType; "_" means and, "," means or.
  static inline std::string LimitedOffersAutoPopConditions = "0";
  // In this notation "1_2,3" holds when conditions 1 and 2 hold together, or when 3 holds alone.
  static inline std::string MultiOffersAutoPopConditions = "0";
  static inline std::string ChainRewardsAutoPopConditions = "0";

  // Parses at each call, even if the priorities were read before. GetManagerPriority calls it by
  // itself when nothing is parsed yet.
  static void InitializePriorities();
  static int GetManagerPriority(ManagerIdentifierName managerIdentifierName);  // lower goes first

  // A new setting must be listed here too, or code that goes through the described members does
  // not see it.
  BOOST_DESCRIBE_CLASS(EventSystemRemoteConfigs, (),
                       (ManagerPriorities, AutoPopupMaxCountAtOnce, AutoPopupMaxCountInARow,
                        EventsAutoPopCountForEachState, RushEventAutoPopType, LevelRaceAutoPopType,
                        StreakVoyageAutoPopType, TeamProgressiveAutoPopType, TeamBattleAutoPopType,
                        BadgeRaceAutoPopType, minGoldForAutoPopConditions, AutoPopConditionsMinLevelInterval,
                        LimitedOffersAutoPopConditions, MultiOffersAutoPopConditions, ChainRewardsAutoPopConditions),
                       (), ())
};
