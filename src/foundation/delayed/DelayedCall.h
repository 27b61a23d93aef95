#pragma once
#include "foundation/delayed/MicroDelayedCall.h"

namespace Game::Common::Utils {

// Calls back after some seconds of game time. Returns an id for MicroDelayedCall::Kill.
inline int DelayedCall(float delay, Action<> callBack) {
  return MicroDelayedCall::DelayedCall(delay, std::move(callBack));
}

// The same for a call in a group. The group id is that of a level or of an object on screen.
inline int DelayedCall(float delay, Action<> callBack, int groupId, bool fireCallBackWhenGroupIdKill = true) {
  return MicroDelayedCall::DelayedCall(delay, std::move(callBack), false, groupId, fireCallBackWhenGroupIdKill);
}

}  // namespace Game::Common::Utils
