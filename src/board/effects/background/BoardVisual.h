#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"

// Marks the object that holds what is seen of the board.
class BoardVisual : public Engine::Component {
  BOOST_DESCRIBE_CLASS(BoardVisual, (Engine::Component), (), (), ())
};
