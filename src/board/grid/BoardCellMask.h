#pragma once
#include "engine/base/Describe.h"
#include "engine/draw/Sprite.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

namespace Engine {
class SpriteMask;
}

// Masks the background of the board around its cells.
class BoardCellMask : public Component {
 public:
  Ref<Engine::SpriteMask> spriteMask;

  void Configure(Engine::Sprite sprite, bool isInnerBoardCellMask);

  BOOST_DESCRIBE_CLASS(BoardCellMask, (Component), (spriteMask), (), ())
};
