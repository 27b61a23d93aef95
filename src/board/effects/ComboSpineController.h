#pragma once
#include "board/effects/SpineController.h"

// Two special pieces that go off together.
class ComboSpineController : public SpineController {
  BOOST_DESCRIBE_CLASS(ComboSpineController, (SpineController), (), (), ())
};
