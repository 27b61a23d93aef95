#pragma once
#include "engine/base/Describe.h"

// The saved number of the player's current session, counted from 1.
// STAND-IN: every start of the game is one session; the analytics service has no session tracking yet.
struct SessionHelperSave {
  static inline int SessionCount = 0;

  static void CountSession();

  BOOST_DESCRIBE_CLASS(SessionHelperSave, (), (SessionCount), (), ())
};
