#pragma once
#include "foundation/economy/DiffInfo.h"
#include "sdk/core/util/TimeManager.h"

// Unlimited lives that came with joining an event, for as long as a remote setting said then. They are noted because
// that setting may have been mistyped.
struct EventLives {
  Engine::DateTime Start = TimeManager::UnsetDateTime;  // UTC
  int Minutes = 0;

  // Takes back what goes beyond the present setting, as long as they last. `reason` is that of the grant.
  void Limit(int allowedMinutes, DiffInfo reason);

  BOOST_DESCRIBE_CLASS(EventLives, (), (Start, Minutes), (), ())
};
