#pragma once
#include <map>

#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"

// The player's saved progress in the progressive event. It is written at the end of every level.
struct PlayerEventSaveData {
  static inline int _eventId = 0;             // the event that was joined last
  static inline int _progressAmount = 0;      // within the current step
  static inline int _currentMissionStep = 0;  // the number of steps once all are complete
  static inline std::map<int, int> eventIdJoinCountDictionary;

  static int EventID() { return _eventId; }
  static int ProgressAmount() { return _progressAmount; }
  static int CurrentMissionStep() { return _currentMissionStep; }

  static void SetEventID(int id) { _eventId = id; }
  static void SetStep(int step) { _currentMissionStep = step; }
  static void SetProgress(int amount);  // Analytics report it as the player's experience.
  static void IncrementEventIdJoinCount(int eventId) { ++eventIdJoinCountDictionary[eventId]; }
  static int GetEventIdJoinCount(int eventId);

  static constexpr MergeRule Merging[] = {{Merge::NamesRun, "_eventId _currentMissionStep"},
                                          {Merge::GrowsInRun, "_progressAmount"},
                                          {Merge::Grows, "eventIdJoinCountDictionary"}};
  BOOST_DESCRIBE_CLASS(PlayerEventSaveData, (),
                       (_eventId, _progressAmount, _currentMissionStep, eventIdJoinCountDictionary), (), ())
};
