#pragma once
#include "engine/base/Describe.h"

namespace Game::Common {

// The priorities of a propeller's targets. Higher scores are preferred.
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
