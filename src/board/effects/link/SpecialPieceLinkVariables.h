#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"

// The colours of a link for each step: no special piece, rocket, bomb, colour blaster.
struct SpecialPieceLinkVariables {
  struct Variables {
    Engine::Color linkColor, pieceBackgroundColor;
    BOOST_DESCRIBE_CLASS(Variables, (), (linkColor, pieceBackgroundColor), (), ())
  };

  std::vector<Variables> specialPieceLinkVariables;
  // At the last step the glow behind the pieces cycles through these colours.
  std::vector<Engine::Color> gradientColors;
  float gradientChangeTime = 0.25f;  // seconds per colour

  BOOST_DESCRIBE_CLASS(SpecialPieceLinkVariables, (), (specialPieceLinkVariables, gradientColors, gradientChangeTime),
                       (), ())
};
