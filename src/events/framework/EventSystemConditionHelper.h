#pragma once

// Reports the player's situation at a level end, for the offers that pop up by condition.
struct EventSystemConditionHelper {
  // Unlimited time was running at some moment of this session.
  static inline bool HasGainedOrSessionStartedWithUnlimitedHealth = false;
  static inline bool HasGainedOrSessionStartedWithUnlimitedBoosters = false;

  static void SetConditionalParameters();
  static void OnLevelFinished(bool isSuccess);
};
