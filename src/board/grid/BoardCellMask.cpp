/*
 * Gives the mask of a cell its sprite and its order range, which differs for inner masks, and
 * switches its object on.
 */
#include "board/grid/BoardCellMask.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/draw/SpriteMask.h"

ENGINE_COMPONENT(BoardCellMask);

void BoardCellMask::Configure(Engine::Sprite sprite, bool isInnerBoardCellMask) {
  spriteMask->sprite = std::move(sprite);
  spriteMask->hasRange = true;
  spriteMask->frontOrder = isInnerBoardCellMask ? 20 : 0;
  spriteMask->backOrder = isInnerBoardCellMask ? 19 : 0;
  GetObject().SetActive(true);
}
