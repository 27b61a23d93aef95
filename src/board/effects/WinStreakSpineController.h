#pragma once
#include "board/effects/SpineController.h"

// The caravan that brings the gifts of a win streak.
class WinStreakSpineController : public SpineController {
  BOOST_DESCRIBE_CLASS(WinStreakSpineController, (SpineController), (), (), ())
};
