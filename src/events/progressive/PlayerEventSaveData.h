#pragma once
#include <map>
#include <string>

#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"

// The player's saved progress in the progressive event. It is written at the end of every level.
struct PlayerEventSaveData {
  static inline int _eventId = 0;             // the event that was joined last
  static inline int _progressAmount = 0;      // within the current step
  static inline int _currentMissionStep = 0;  // the number of steps once all are complete
  static inline std::map<int, int> eventIdJoinCountDictionary;
  // What the player has reached in each run of an event: {"203/2026-03-09", "3/45"} is step 3 with 45 items. His
  // devices may be in different runs, because their clocks and time zones differ. None is erased: to the merge that
  // would be a step back.
  static inline std::map<std::string, std::string> Runs;

  // Of the run that this device is in, while the members above are the last change of any device.
  static int EventID() { return Reached().EventId; }
  static int ProgressAmount() { return Reached().Amount; }
  static int CurrentMissionStep() { return Reached().Step; }

  // Goes on in this run. Returns false if the player has not joined it yet.
  static bool Enter(const std::string& run, int eventId);
  static void SetEventID(int id) { _eventId = id; }
  static void SetStep(int step) { Reach(step, ProgressAmount()); }
  static void SetProgress(int amount);  // Analytics report it as the player's experience.
  static void IncrementEventIdJoinCount(int eventId) { ++eventIdJoinCountDictionary[eventId]; }
  static int GetEventIdJoinCount(int eventId);

  static constexpr MergeRule Merging[] = {{Merge::Fetched, "_eventId _currentMissionStep _progressAmount"},
                                          {Merge::Grows, "Runs eventIdJoinCountDictionary"}};
  BOOST_DESCRIBE_CLASS(PlayerEventSaveData, (),
                       (_eventId, _progressAmount, _currentMissionStep, eventIdJoinCountDictionary, Runs), (), ())

 private:
  struct RunProgress {
    int EventId = 0, Step = 0, Amount = 0;
  };
  static RunProgress Reached();
  static void Reach(int step, int progress);

  static inline std::string _run;  // not saved: that this device is in
};
