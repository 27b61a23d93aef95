#pragma once
#include "foundation/Names.h"
#include "sdk/core/save/MergeRule.h"
#include "sdk/core/util/TimeManager.h"

// The saved counters of the continues that rewarded ads pay for.
struct AdSaveData {
  static inline DateTime LastMoveAdWatchTime = TimeManager::UnsetDateTime;  // UTC time of the window's first ad
  static inline int MoveAdCurrentCount = 0;                                 // continues left in the window

  static constexpr MergeRule Merging[] = {{Merge::NamesRun, "LastMoveAdWatchTime"},
                                          {Merge::InRun, "MoveAdCurrentCount"}};
  BOOST_DESCRIBE_CLASS(AdSaveData, (), (LastMoveAdWatchTime, MoveAdCurrentCount), (), ())
};
