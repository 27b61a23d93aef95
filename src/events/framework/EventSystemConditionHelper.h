#pragma once

// What has happened since the session began, for popups that wait for its end.
struct EventSystemConditionHelper {
  static inline bool HasGainedOrSessionStartedWithUnlimitedHealth = false;
  static inline bool HasGainedOrSessionStartedWithUnlimitedBoosters = false;
};
