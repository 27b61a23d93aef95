/*
 * Keeps the settings and saved progress of two events in static fields, with one pair of structs
 * for either event. Being static inline, the fields exist once in the whole program. The managers'
 * sources register these structs for remote config and saving, and their Day() functions connect
 * the same fields to a BoostDay, through which the managers and popups work. The two pairs have
 * the same shape and the same defaults, and differ in their names.
 */
#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"
#include "sdk/core/util/TimeManager.h"

// Remote settings of the triple-plane event. BoostDay explains them.
struct TriplePlaneEventRemoteSettings {
  // Starts as false, so the built-in defaults do not enable the event.
  static inline bool TriplePlaneEventActive = false;
  static inline int TriplePlaneEventActiveLevel = 250;
  static inline int TriplePlaneWinRequirement = 10;
  static inline int TriplePlaneEventMode = 0;
  // Numbers separated by commas; the default lists 1 to 7.
  static inline std::string TriplePlaneEventActiveDays = "1,2,3,4,5,6,7";

  BOOST_DESCRIBE_CLASS(TriplePlaneEventRemoteSettings, (),
                       (TriplePlaneEventActive, TriplePlaneEventActiveLevel, TriplePlaneWinRequirement,
                        TriplePlaneEventMode, TriplePlaneEventActiveDays),
                       (), ())
};

// The saved progress in the triple-plane event.
struct TriplePlaneEventSaveData {
  static inline int _currentStreak = 0;
  // The popup sets the first flag when it is about to show the tutorial unasked, and clears the
  // second when the activation panel closes.
  static inline bool isPopupOpenedBefore = false, isEventJustActivated = false;
  static inline Engine::DateTime eventFinishDate = TimeManager::UnsetDateTime;

  // The rules refer to the fields by name in plain text, several names in one string parted by
  // spaces. Rename a field here as well when its member is renamed.
  static constexpr MergeRule Merging[] = {{Merge::NamesRun, "eventFinishDate"},
                                          {Merge::InRun, "_currentStreak isPopupOpenedBefore isEventJustActivated"}};
  BOOST_DESCRIBE_CLASS(TriplePlaneEventSaveData, (),
                       (_currentStreak, isPopupOpenedBefore, isEventJustActivated, eventFinishDate), (), ())
};

// Remote settings of the double-colour-blaster event. BoostDay explains them.
struct DoubleColorBlasterEventRemoteConfig {
  static inline bool DoubleBlasterEventActive = false;
  static inline int DoubleBlasterEventActiveLevel = 250;
  static inline int DoubleBlasterWinRequirement = 10;
  static inline int DoubleBlasterEventMode = 0;
  static inline std::string DoubleBlasterEventActiveDays = "1,2,3,4,5,6,7";

  BOOST_DESCRIBE_CLASS(DoubleColorBlasterEventRemoteConfig, (),
                       (DoubleBlasterEventActive, DoubleBlasterEventActiveLevel, DoubleBlasterWinRequirement,
                        DoubleBlasterEventMode, DoubleBlasterEventActiveDays),
                       (), ())
};

// The saved progress in the double-colour-blaster event.
struct DoubleColorBlasterEventSaveData {
  static inline int _currentStreak = 0;
  static inline bool isPopupOpenedBefore = false, isEventJustActivated = false;
  static inline Engine::DateTime eventFinishDate = TimeManager::UnsetDateTime;

  static constexpr MergeRule Merging[] = {{Merge::NamesRun, "eventFinishDate"},
                                          {Merge::InRun, "_currentStreak isPopupOpenedBefore isEventJustActivated"}};
  // A new field has to join this list, or code that walks the description will not see it.
  BOOST_DESCRIBE_CLASS(DoubleColorBlasterEventSaveData, (),
                       (_currentStreak, isPopupOpenedBefore, isEventJustActivated, eventFinishDate), (), ())
};
