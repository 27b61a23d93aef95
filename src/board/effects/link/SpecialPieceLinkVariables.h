#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"

// How a link shows what it will make: by step, from nothing over a rocket and a bomb to a colour blaster.
struct SpecialPieceLinkVariables {
  struct Variables {
    Engine::Color linkColor, pieceBackgroundColor;
    BOOST_DESCRIBE_CLASS(Variables, (), (linkColor, pieceBackgroundColor), (), ())
  };

  std::vector<Variables> specialPieceLinkVariables;
  // What is behind the pieces runs through these at the last step.
  std::vector<Engine::Color> gradientColors;
  float gradientChangeTime = 0.25f;  // seconds from one to the next

  BOOST_DESCRIBE_CLASS(SpecialPieceLinkVariables, (), (specialPieceLinkVariables, gradientColors, gradientChangeTime),
                       (), ())
};
