#pragma once
#include "engine/base/Describe.h"

namespace Game::Common {

// What the propeller flies to: the more points, the rather.
struct PropellerAIConstants {
  int propellerPriorityTargetPiece = 0;
  int propellerPriorityMovementTarget = 0;
  int propellerPriorityLargeMovementTarget = 0;

  BOOST_DESCRIBE_CLASS(PropellerAIConstants, (),
                       (propellerPriorityTargetPiece, propellerPriorityMovementTarget,
                        propellerPriorityLargeMovementTarget),
                       (), ())
};

}  // namespace Game::Common
