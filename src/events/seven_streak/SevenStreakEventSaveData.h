#pragma once
#include "engine/base/Describe.h"

BOOST_DEFINE_ENUM_CLASS(SevenStreakEventState, Locked, AvailableForJoining, Joined, FinishedFail, FinishedSuccess,
                        NotAvailable)

// How far the player has come; not saved yet.
struct SevenStreakEventSaveData {
  static inline SevenStreakEventState state = SevenStreakEventState::Locked;
  static inline int currentIndex = 0;  // the stage reached
};
