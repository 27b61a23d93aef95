#pragma once
#include "foundation/delayed/MicroDelayedCall.h"

namespace Game::Common::Utils {

// Calls back after some seconds of game time. Gives the id with which MicroDelayedCall::Kill ends it.
inline int DelayedCall(float delay, Action<> callBack) {
  return MicroDelayedCall::DelayedCall(delay, std::move(callBack));
}

// A call of a group: of a level, whose id is the group, or of one object on the screen.
inline int DelayedCall(float delay, Action<> callBack, int groupId, bool fireCallBackWhenGroupIdKill = true) {
  return MicroDelayedCall::DelayedCall(delay, std::move(callBack), false, groupId, fireCallBackWhenGroupIdKill);
}

}  // namespace Game::Common::Utils
