#pragma once
#include <map>

#include "events/framework/EventTypes.h"
#include "events/framework/ScorePushTracker.h"

// Saves for each kind of event whether and when the player joined, and the score that the backend has not accepted yet.
// Each change is saved at the end of its frame.
struct EventSystemSaveData {
  static inline std::map<KnotwellEventType, bool> HasJoined;
  static inline std::map<KnotwellEventType, int> EarnedEventScore;
  static inline std::map<KnotwellEventType, UnansweredPush> UnansweredPushes;  // of that score
  static inline std::map<KnotwellEventType, DateTime> JointDateTimes;          // local time

  static void SetHasJoined(KnotwellEventType eventType, bool hasJoined);  // leaving keeps the time of the last join
  static bool GetHasJoined(KnotwellEventType eventType);
  static bool GetHasJointedToday(KnotwellEventType eventType);

  static void AddEarnedEventScore(KnotwellEventType eventType, int amount) {
    SetEarnedEventScore(eventType, GetEarnedEventScore(eventType) + amount);
  }
  static void SetEarnedEventScore(KnotwellEventType eventType, int amount);
  static int GetEarnedEventScore(KnotwellEventType eventType);
  static UnansweredPush& UnansweredPushOf(KnotwellEventType eventType);  // whoever changes it saves the class

  BOOST_DESCRIBE_CLASS(EventSystemSaveData, (), (HasJoined, EarnedEventScore, UnansweredPushes, JointDateTimes), (), ())
};
