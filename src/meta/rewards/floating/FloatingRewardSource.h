#pragma once
#include "meta/rewards/MenuRewardsData.h"

// Tells the floating reward controller of a live event what the last level earned. The event registers beside its code:
//
//   const FloatingRewardSource RushSource(MenuRewardsType::RushEventProgress,
//                                         {.CanPlayEarnAnimationAfterLevelFinished = ..., .LastLevelGain = ...});
//
// An event without a source has nothing to show.
class FloatingRewardSource {
 public:
  // The points that a won level gives before doubling, by its difficulty.
  struct DifficultyGains {
    int Normal = 0, Hard = 0, VeryHard = 0;
    int Of(LevelDifficulty difficulty) const;  // 0 for the other kinds of levels
  };
  struct Callbacks {
    bool (*CanPlayEarnAnimationAfterLevelFinished)() = nullptr;
    int (*LastLevelGain)() = nullptr;                  // rush, badge race and piggy bank; doubled already
    DifficultyGains (*GainsByDifficulty)() = nullptr;  // team battle and team progressive event
  };

  FloatingRewardSource(MenuRewardsType type, const Callbacks& callbacks);
  ~FloatingRewardSource();
  FloatingRewardSource(const FloatingRewardSource&) = delete;
  FloatingRewardSource& operator=(const FloatingRewardSource&) = delete;

  static Callbacks Of(MenuRewardsType type);  // of the source that registered last; all null without one

 private:
  MenuRewardsType _type;
  Callbacks _callbacks;
};
