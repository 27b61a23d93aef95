#pragma once
#include <map>

#include "events/framework/EventTypes.h"
#include "events/framework/ScoreSender.h"
#include "sdk/core/save/MergeRule.h"

// Saves for each kind of event whether and when the player joined, and the score that the backend has not accepted yet.
// Each change is saved at the end of its frame.
struct EventSystemSaveData {
  static inline std::map<KnotwellEventType, bool> HasJoined;
  static inline std::map<KnotwellEventType, int> EarnedEventScore;
  static inline std::map<KnotwellEventType, UnansweredPush> UnansweredPushes;  // of that score
  static inline std::map<KnotwellEventType, DateTime> JointDateTimes;          // local time
  // The player has asked to join, and no fetch has shown yet what came of it.
  static inline std::map<KnotwellEventType, bool> JoinRequests;

  static void SetHasJoined(KnotwellEventType eventType, bool hasJoined);  // leaving keeps the time of the last join
  static bool GetHasJoined(KnotwellEventType eventType);
  static bool GetHasJointedToday(KnotwellEventType eventType);

  static void SetJoinRequested(KnotwellEventType eventType, bool isRequested);
  static bool IsJoinRequested(KnotwellEventType eventType);
  static void SetEarnedEventScore(KnotwellEventType eventType, int amount);
  static int GetEarnedEventScore(KnotwellEventType eventType);

  static constexpr MergeRule Merging[] = {{Merge::OfDevice, "EarnedEventScore UnansweredPushes"},
                                          {Merge::Fetched, "HasJoined JointDateTimes JoinRequests"}};
  BOOST_DESCRIBE_CLASS(EventSystemSaveData, (),
                       (HasJoined, EarnedEventScore, UnansweredPushes, JointDateTimes, JoinRequests), (), ())
};
