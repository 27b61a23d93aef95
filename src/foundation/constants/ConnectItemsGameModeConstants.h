#pragma once
#include "engine/base/Describe.h"

// World distances for levels in the connect-items mode.
struct ConnectItemsGameModeConstants {
  float minPosDiffRequirementToAddTrail = 0.05f;
  float minDiffPosToConnectItems = 0.45f;

  BOOST_DESCRIBE_CLASS(ConnectItemsGameModeConstants, (), (minPosDiffRequirementToAddTrail, minDiffPosToConnectItems),
                       (), ())
};
