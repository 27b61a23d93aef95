#pragma once
#include <string>

#include "events/framework/AutoPopTypes.h"
#include "events/framework/EventTypes.h"

// Remote settings of the automatic popups.
struct EventSystemRemoteConfigs {
  // Of these, AutoPopupMaxCountAtOnce holds back those from 1000 up.
  static constexpr const char* DefaultManagerPriorities =
      R"({"WelcomeBackGift":0,"MilestoneRewards":1,"RateUsPop":10,"Team":20,"ProgressiveRewards":60,"SuperPower":70,)"
      R"("BadgeRaceEvent":500,"JourneyPassEvent":1000,"TriplePlaneEvent":1001,"DoubleColorBlasterEvent":1002,)"
      R"("WinStreakEvent":1010,"LevelRace":1011,"TeamBattleEvent":1012,"TeamProgressiveEvent":1013,"RushEvent":1014,)"
      R"("SevenStreakEvent":1015,"PiggyBank":1020,"LimitedTimeOffersBundle":1030,"ChainRewardsEventType1":1040,)"
      R"("ChainRewardsEventType2":1041,"MultiBundleOfferEvent":1042})";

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
  static inline std::string MultiOffersAutoPopConditions = "0";
  static inline std::string ChainRewardsAutoPopConditions = "0";

  static void InitializePriorities();
  static int GetManagerPriority(ManagerIdentifierName managerIdentifierName);  // lower goes first

  BOOST_DESCRIBE_CLASS(EventSystemRemoteConfigs, (),
                       (ManagerPriorities, AutoPopupMaxCountAtOnce, AutoPopupMaxCountInARow,
                        EventsAutoPopCountForEachState, RushEventAutoPopType, LevelRaceAutoPopType,
                        StreakVoyageAutoPopType, TeamProgressiveAutoPopType, TeamBattleAutoPopType,
                        BadgeRaceAutoPopType, minGoldForAutoPopConditions, AutoPopConditionsMinLevelInterval,
                        LimitedOffersAutoPopConditions, MultiOffersAutoPopConditions, ChainRewardsAutoPopConditions),
                       (), ())
};
