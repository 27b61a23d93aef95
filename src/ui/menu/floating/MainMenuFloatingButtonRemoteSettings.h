/*
 * Holds the tunable values as static members, so there is one set for the whole program and no
 * instance is needed to read them. The description at the end makes them reachable by name, and a
 * new setting has to be listed there as well.
 */
#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "events/framework/EventTypes.h"

// Remote settings for the order of the floating buttons and for teasers of events that are still locked.
struct MainMenuFloatingButtonRemoteSettings {
  // The keys must match the text that Engine::EnumName gives for a ManagerIdentifierName, or the
  // lookup misses them. These texts are both the starting values and the replacement for a remote
  // text that cannot be parsed.
  static constexpr const char* DefaultLeftPriorities =
      R"({"BadgeRaceEvent":10,"TeamBattleEvent":22,"TeamProgressiveEvent":24,"WinStreakEvent":50,"LevelRace":52,)"
      R"("RushEvent":54,"SevenStreakEvent":110})";
  static constexpr const char* DefaultRightPriorities =
      R"({"JourneyPassEvent":10,"DoubleColorBlasterEvent":22,"TriplePlaneEvent":24,"LimitedTimeOffersBundle":50,)"
      R"("ChainRewardsEventType1":102,"ChainRewardsEventType2":102,"MultiBundleOfferEvent":206,"PiggyBank":500})";

  static inline int FloatingOrderMaxCount = 5;  // for each column
  // Assigning a new text is enough: the next GetFloatingButtonPriority call notices the difference
  // and parses both columns again.
  static inline std::string FloatingOrderLeftPriorities = DefaultLeftPriorities;
  static inline std::string FloatingOrderRightPriorities = DefaultRightPriorities;
  static inline float FloatingOrderTriggerMultiplier = 0.5f;  // while the exclamation sign is lit
  static inline bool FloatingForeshadowingActive = false;
  static inline int FloatingForeshadowingActiveLevel = 15;
  static inline int FloatingForeshadowingMaxDifference = 15;  // levels before the event unlocks
  static inline int FloatingForeshadowingCount = 2;
  static inline float FloatingOrderForeshadowMultiplier = 100;

  static int GetFloatingButtonPriority(ManagerIdentifierName managerIdentifierName);  // lower stands higher

  BOOST_DESCRIBE_CLASS(MainMenuFloatingButtonRemoteSettings, (),
                       (FloatingOrderMaxCount, FloatingOrderLeftPriorities, FloatingOrderRightPriorities,
                        FloatingOrderTriggerMultiplier, FloatingForeshadowingActive, FloatingForeshadowingActiveLevel,
                        FloatingForeshadowingMaxDifference, FloatingForeshadowingCount,
                        FloatingOrderForeshadowMultiplier),
                       (), ())
};
