#pragma once
#include "engine/base/Describe.h"

// The saved number of the player's current session, counted from 1.
struct SessionHelperSave {
  static inline int SessionCount = 0;
  BOOST_DESCRIBE_CLASS(SessionHelperSave, (), (SessionCount), (), ())
};
