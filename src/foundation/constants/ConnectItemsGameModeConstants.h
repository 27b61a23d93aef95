#pragma once
#include "engine/base/Describe.h"

// Distances in the world for levels on which items are connected.
struct ConnectItemsGameModeConstants {
  float minPosDiffRequirementToAddTrail = 0.05f;
  float minDiffPosToConnectItems = 0.45f;

  BOOST_DESCRIBE_CLASS(ConnectItemsGameModeConstants, (), (minPosDiffRequirementToAddTrail, minDiffPosToConnectItems),
                       (), ())
};
