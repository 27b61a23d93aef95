#pragma once
#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"

// The saved number of the player's current session, counted from 1.
struct SessionHelperSave {
  static inline int SessionCount = 0;
  static constexpr MergeRule Merging[] = {{Merge::Grows, "SessionCount"}};
  BOOST_DESCRIBE_CLASS(SessionHelperSave, (), (SessionCount), (), ())
};
