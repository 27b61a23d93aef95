#pragma once
#include "engine/canvas/Image.h"

// A bar that fills up without stretching its ends.
class SlicedFilledImage : public Engine::Image {};
