#pragma once
#include "board/effects/SpineController.h"

// The figure of a colour blaster, which also shows how it fires.
class ColorBlasterSpineController : public SpineController {
  BOOST_DESCRIBE_CLASS(ColorBlasterSpineController, (SpineController), (), (), ())
};
