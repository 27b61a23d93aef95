#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"

// Marks the object that holds the board's visuals.
class BoardVisual : public Engine::Component {
  BOOST_DESCRIBE_CLASS(BoardVisual, (Engine::Component), (), (), ())
};
